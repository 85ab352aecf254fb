#include "client/ui/framework/countdown.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/row_list.h"
#include "client/ui/framework/tip_layer.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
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

    Confirm(std::exchange(window, nullptr).Get(), "Leave?", [] { FindWindow(kFuncMail)->CloseUI(); });
    ASSERT_TRUE(TapText("BUTTON_OK"));
    EXPECT_FALSE(FindWindow(kFuncMail));
}

TEST_F(IdiomsTest, SpendingLooksIntoThePurseWhenThePlayerAgreesAndElseLeadsToTheShop) {
    ConfirmSpending(window.Get(), "Pay?", {ECoin::kDiamonds, 50}, count);
    ASSERT_TRUE(TapText("BUTTON_OK"));
    EXPECT_EQ(done, 1);

    ConfirmSpending(window.Get(), "Pay?", {ECoin::kDiamonds, 50}, count);
    GetUser()->data.diamonds = 49;
    ASSERT_TRUE(TapText("BUTTON_OK"));
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(Shows("UI_NOR_RMB"));
    KeepPicture("confirmation");
    ASSERT_TRUE(TapText("UI_GOTO_VIP"));
    EXPECT_TRUE(FindWindow(kFuncRecharge));
}

TEST_F(IdiomsTest, AnErrorTableShowsEachCodeInItsForm) {
    const SError kErrors[] = {
        {2, "BUILD_OPEN_LEVEL"},
        {5, "FUNCTION_UNOPEND", SError::kToast},
        {9, "NOT_ENOUGH_MONEY", SError::kOfferGold},
    };
    EXPECT_FALSE(ShowErrorOf(kErrors, 3));
    EXPECT_TRUE(ShowErrorOf(kErrors, 2, 12));
    EXPECT_EQ(BoxText(), "Opens at level 12.");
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
    const std::string text(300, 'w');
    ShowToast(text);
    const Node& frame = *FindShownText(*Windows(), text)->Parent();
    EXPECT_LT(frame.Width(), ScreenSize().width);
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

TEST_F(IdiomsTest, AListRefillsItsFewRowsAndTellsATapFromADrag) {
    const Ref<Widget> sample = create<Widget>();
    sample->SetSize({300, 50});
    sample->Put<Text>(At(100, 25).Tag(1));
    sample->Put<Button>(At(250, 25).Tag(2), "button_47.png");
    std::vector<int> bought, tapped;
    auto& list =
        window->Put<CRowList>(At(200, 200).Anchor(kBottomLeft), Size{300, 200}, sample, [&](CWidgets& row, int index) {
            row.SetText(1, "row " + std::to_string(index));
            row.OnTap(2, [&bought, index] { bought.push_back(index); });
        });
    list.onRowTapped = [&](int index) { tapped.push_back(index); };
    list.Refill(1000);
    ASSERT_TRUE(TapText("row 1"));

    Pass(325);
    host.Drag({450, 225}, {450, 390});  // from a row's button
    Pass(3000);
    EXPECT_FALSE(Shows("row 0"));
    EXPECT_LT(list.ChildCount(), 8u);

    list.Refill(2);
    Pass(1000);
    Tap(*list.CellAt(1)->Find(2));
    EXPECT_EQ(tapped, std::vector<int>{1});
    EXPECT_EQ(bought, std::vector<int>{1});
    EXPECT_FALSE(Shows("row 2"));
}

}  // namespace
