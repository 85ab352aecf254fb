#include "client/ui/framework/countdown.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tip_layer.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/vip_limit.h"
#include "common/world/game_host.h"
#include "qo_lib/lua.h"
#include "tests/client/online_test.h"

using namespace engine;

namespace {

class IdiomsTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        ASSERT_TRUE(EnterGame());
        window = OpenWindow(kFuncMail);
        GetUser()->data.diamonds = 50;
        GetUser()->data.money = 0;
    }
    void TearDown() override {
        window = nullptr;
        OnlineTest::TearDown();
    }

    const RegisterWindow<CGameBaseLayer> mail{kFuncMail}, recharge{kFuncRecharge}, goldenHand{kFuncGoldenHand};
    Ref<CGameBaseLayer> window;
    int done = 0;
    const std::function<void()> count = [this] { ++done; };
};

TEST_F(IdiomsTest, AQuestionEndsByItsButtonsOnlyAndItsActionMayCloseItsParent) {
    Confirm(window.Get(), "Sell?", count)->setTouchCancelCallBack([this] { done += 10; });
    Pass(325);
    host.Tap({20, 20});
    const Node& ok = *FindShownText(*window, LanStringFind("BUTTON_OK"));
    Pass(325);
    host.Drag(ok.ToWorld(ok.Middle()), {20, 20});
    EXPECT_TRUE(Shows("Sell?"));
    ASSERT_TRUE(TapText("BUTTON_CANCEL"));
    EXPECT_EQ(done, 10);
    EXPECT_FALSE(Shows("Sell?"));

    Confirm(window.Get(), "This asks nothing.");
    EXPECT_FALSE(Shows("BUTTON_CANCEL"));
    ASSERT_TRUE(TapText("BUTTON_OK"));

    Confirm(std::exchange(window, nullptr).Get(), "Leave?", [] { FindWindow(kFuncMail)->CloseUI(); });
    ASSERT_TRUE(TapText("BUTTON_OK"));
    EXPECT_FALSE(FindWindow(kFuncMail));
}

TEST_F(IdiomsTest, AnOfferMayCloseItsWindowButOnlyOnTheWayToTheShop) {
    OfferMoreAndClose(*window, ECoin::kGold);
    ASSERT_TRUE(TapText("BUTTON_CANCEL") && FindWindow(kFuncMail));
    OfferMoreAndClose(*std::exchange(window, nullptr), ECoin::kGold);
    ASSERT_TRUE(TapText("UI_BUY_GOLD"));
    EXPECT_TRUE(FindWindow(kFuncGoldenHand) && !FindWindow(kFuncMail));
}

TEST_F(IdiomsTest, AnErrorTableShowsEachCodeInItsForm) {
    const SError kErrors[] = {
        {2, "BUILD_OPEN_LEVEL"},
        {4, "BUILD_OPEN_LEVEL", SError::kTip, [](const char* text) { return FormatText(text, 30); }},
        {5, "FUNCTION_UNOPEND", SError::kToast},
        {9, "NOT_ENOUGH_MONEY", SError::kOfferGold},
    };
    EXPECT_FALSE(ShowErrorOf(kErrors, 3));
    EXPECT_TRUE(ShowErrorOf(kErrors, 2, 12));
    EXPECT_EQ(BoxText(), "Opens at level 12.");
    ASSERT_TRUE(TapBox());
    ShowErrorOf(kErrors, 4, 12);
    EXPECT_EQ(BoxText(), "Opens at level 30.");
    ASSERT_TRUE(TapBox());

    ShowErrorOf(kErrors, 9);
    ShowErrorOf(kErrors, 5);
    ASSERT_TRUE(TapText("UI_BUY_GOLD"));
    EXPECT_FALSE(FindWindow(kFuncGoldenHand)) << "the toast takes the touch";
    Pass(1500);
    EXPECT_FALSE(Shows("FUNCTION_UNOPEND"));
    ASSERT_TRUE(TapText("UI_BUY_GOLD"));
    EXPECT_TRUE(FindWindow(kFuncGoldenHand));
}

TEST_F(IdiomsTest, ALongToastStaysOnTheScreen) {
    const std::string text(3000, 'w');
    ShowToast(text);
    const Node& frame = *FindShownText(*Windows(), text)->Parent();
    EXPECT_LT(frame.Width(), ScreenSize().width);
    EXPECT_LT(frame.Box().height, ScreenSize().height);
}

TEST_F(IdiomsTest, ACountdownFollowsTheServersTimeOverAPauseAndEndsOnce) {
    auto& text = window->Put<Text>(At(0, 0));
    Countdown(text, GetServerTime() + 5, "old", count);
    Countdown(text, GetServerTime() + 3725, "%02d:%02d:%02d", count);
    EXPECT_EQ(text.GetText(), "01:02:05");
    clock.Pass(65'000);
    Frame();
    EXPECT_EQ(text.GetText(), "01:01:00");
    EXPECT_EQ(done, 0);

    Countdown(text, GetServerTime() - 9, "%d:%d:%d", [&] { Countdown(text, GetServerTime() + 2, "%d:%d:%d", count); });
    EXPECT_EQ(text.GetText(), "0:0:0");
    Frame();
    EXPECT_EQ(text.GetText(), "0:0:2");
    Pass(4000);
    EXPECT_EQ(done, 1);
}

TEST_F(IdiomsTest, TheHighestVipLevelIsNotToldToRiseAndAScriptsOwnWordsStay) {
    EXPECT_EQ(VipLimitText(EVipThing::kDuels, EVipLimit::kUsedUp), LanStringFind("VIP_USED_UP"));
    ASSERT_TRUE(servers.Give(kRole, localserver::Gift::kVipPoints, 10000000) && Settle());
    EXPECT_EQ(VipLimitText(EVipThing::kDuels, EVipLimit::kUsedUp), LanStringFind("VIP_USED_UP_AT_TOP"));
    ASSERT_TRUE(GameScript()->RunString("function GetFuncTip() return 'Come back at five.' end"));
    EXPECT_EQ(VipLimitText(EVipThing::kDuels, EVipLimit::kUsedUp), "Come back at five.");
}

}  // namespace
