/*
 * Plays through the user's card and the windows reached from it: renaming, choice of a head, the
 * account button and the purchase of stamina. Most tests enter the game, alter the user's data in
 * memory, open the window again and look for texts by their language keys. Where a request goes to
 * the server, Settle or Await must come before the result is read. Some tests write their own
 * tables or scripts before EnterGame, so that the game starts with them.
 */
#include "client/ui/misc/user_info.h"

#include "client/systems/misc_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/buy_stamina.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image_view.h"
#include "tests/client/online_test.h"

namespace {

using localserver::Gift;

class UserInfoTest : public OnlineTest {
protected:
    static engine::Node* Card() { return FindWindow(kFuncUserInfo); }
    // Drops the card first, so that it is built anew from the user data as it is now.
    static bool Reopen() {
        Windows()->DropFunction(kFuncUserInfo);
        return OpenWindow(kFuncUserInfo) != nullptr;
    }
    template <class... Arguments>
    static bool ShowsFormat(const char* key, const Arguments&... arguments) {
        return Shows(FormatText(LanStringFind(key), arguments...));
    }

    // Null while the renaming view is closed. The card itself must be open, as its pointer is not
    // checked.
    static engine::EditBox* NameBox() { return Card()->Find<engine::EditBox>(30); }
    // Opens the renaming view unless a refused name has left it open. True means that the taps
    // found their targets, not that the name was accepted.
    bool Rename(const std::string& name) {
        if (!NameBox() && !TapText("UserInfo_babel_17")) return false;
        NameBox()->SetText(name);
        return TapText("BUTTON_OK") && Settle();
    }

    static engine::Node& Head(int index) {
        // A changed structure of the window ends in an exception here: at throws for a missing
        // child and the cast for a child that is no grid.
        return *dynamic_cast<CGridList&>(*FindWindow(kFuncChangeHead)->Find(5)->Children().at(0)).CellAt(index);
    }
    void TapHead(int index) {
        Tap(Head(index));
        Settle();
    }
};

TEST_F(UserInfoTest, TheCardFollowsLevelAndFamily) {
    ASSERT_TRUE(EnterGame() && Reopen());
    const int joinLevel = GetSpecialSetting("family", "join_level");
    EXPECT_TRUE(Shows(kRole) && Shows(std::to_string(Player().roleId)));
    EXPECT_TRUE(ShowsFormat("PLAY_ADD_LV_FAMILY", joinLevel));
    EXPECT_FALSE(Shows("BUTTON_ADD_FAMILY"));

    // The first level that may join: the hint about the level gives way to the button.
    GetUser()->data.level = joinLevel;
    ASSERT_TRUE(Reopen());
    EXPECT_TRUE(Shows("NO_FAMILY") && Shows("BUTTON_ADD_FAMILY"));

    GetUser()->data.level = GetRoleMaxLevel();
    // Does not fit into 32 bits, where it would be cut to 705032704. The card must show it whole.
    GetUser()->family.id = 5000000000;
    GetUser()->family.name = "Oakheart";
    ASSERT_TRUE(Reopen());
    EXPECT_TRUE(Shows("0/0") && Shows("Oakheart") && Shows("5000000000"));
    KeepPicture("user-info-family");

    // Gives the button a bare window to open, for the length of this test.
    const RegisterWindow<CGameBaseLayer> family(kFuncFamily);
    ASSERT_TRUE(TapText("BUTTON_IN_FAMILY"));
    Pass(200);
    EXPECT_TRUE(FindWindow(kFuncFamily) && !Card());
}

TEST_F(UserInfoTest, TheAccountButtonIsTheChannels) {
    // Notes the calls in their order, so that one comparison at the end covers what was called and
    // what was not.
    struct Channel : CPluginsMgr {
        std::string GetChannelId() const override { return id; }
        bool isEnterPlatform() const override { return hasCentre; }
        void enterPlatform() override { calls += "centre "; }
        void Logout() override { calls += "logout "; }
        std::string id, calls;
        bool hasCentre = false;
    };
    ASSERT_TRUE(EnterGame());
    SetPluginsMgr(std::make_unique<Channel>());
    // The manager now belongs to the game. The cast holds because a Channel was installed just
    // above.
    auto& channel = static_cast<Channel&>(*PluginsMgr());

    // A logout asks first. Had the cancelled question called the channel, calls would hold one
    // more "logout".
    ASSERT_TRUE(Reopen() && TapText("UserInfo_Label_14") && TapText("BUTTON_CANCEL"));
    ASSERT_TRUE(TapText("UserInfo_Label_14") && TapText("BUTTON_OK"));
    channel.hasCentre = true;
    ASSERT_TRUE(Reopen() && TapText("UI_USER_CENTER"));
    EXPECT_EQ(channel.calls, "logout centre ");

    // The button is hidden for this id although hasCentre is still true.
    channel.id = "000016";
    ASSERT_TRUE(Reopen());
    EXPECT_FALSE(Shows("UI_USER_CENTER"));
}

TEST_F(UserInfoTest, TheFirstNewNameIsFreeAndTheNextIsAskedAboutAndPaid) {
    WriteFile("Lua/profile.lua", "function GetChangeNamePrice() error() end");  // so the usual price holds
    ASSERT_TRUE(EnterGame() && Reopen());
    const int diamonds = GetUser()->data.diamonds;

    // A refused name empties the box but leaves it open, so the next Rename types into the same
    // view.
    ASSERT_TRUE(Rename("Al"));
    EXPECT_TRUE(Shows("UI_CHANGE_ERROR"));
    EXPECT_EQ(NameBox()->GetText(), "");
    Pass(1600);

    ASSERT_TRUE(Rename("Brannoc"));
    EXPECT_TRUE(Shows("Brannoc") && !NameBox());
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);

    // The second change asks with the price of 100, and the name stays as it was until the
    // question is answered with OK.
    ASSERT_TRUE(Rename("Corwyn") && ShowsFormat("CHANGE_NAME", 100));
    EXPECT_EQ(GetUser()->name, "Brannoc");
    ASSERT_TRUE(TapText("BUTTON_OK") && Settle());
    EXPECT_TRUE(Shows("Corwyn") && !NameBox());
    EXPECT_LT(GetUser()->data.diamonds, diamonds);

    // One short of the price: the answer is the way to more diamonds instead of the question.
    GetUser()->data.diamonds = 99;
    ASSERT_TRUE(Rename("Darwen"));
    EXPECT_TRUE(ShowsFormat("UI_CHANGE_NAME", 100, 100) && Shows("UI_GOTO_VIP"));
}

TEST_F(UserInfoTest, OnlyAPlayerWithANameCanCancelTheRenaming) {
    ASSERT_TRUE(EnterGame() && Reopen() && TapText("UserInfo_babel_17") && TapText("BUTTON_CANCEL"));
    EXPECT_FALSE(NameBox());
    // Without a name, cancelling brings a message and the box stays.
    GetUser()->name.clear();
    ASSERT_TRUE(TapText("UserInfo_babel_17") && TapText("BUTTON_CANCEL"));
    EXPECT_TRUE(Shows("UI_NO_ONE_NAME") && NameBox());
}

TEST_F(UserInfoTest, AHeadIsChosenByATapAndALockedOneSaysWhy) {
    // Conditions and messages are paired by position. At level 1 the first condition of head 9
    // holds and the second fails, so the second message appears with the level filled in. Head 2
    // has no condition and is listed first, although its row comes last.
    WriteFile("headtable.csv",
              "ID,vecShowExpr,vecShowError,path\n"
              "9,Level>=1;Level>=50,never;not at level $Level$,head1000.png\n"
              "2,,,decorate_04.png\n");
    ASSERT_TRUE(EnterGame() && Reopen() && TapText("UserInfo_babel_16"));
    // The card is hidden, not closed, while the heads are open; it has to reappear when they
    // close.
    EXPECT_FALSE(Card()->IsVisible());
    TapHead(1);
    EXPECT_EQ(GetUser()->profile.headId, 102u);

    const engine::Node& first = Head(0);
    // Scrolls the first page before the change, so the taps below also check that the new page's
    // cells can be reached.
    host.Drag(first.ToWorld(first.Middle()), first.ToWorld(first.Middle()) - engine::Vec2{0, 110});
    ASSERT_TRUE(TapText("UI_HEAD_TAB_SPECIAL"));
    TapHead(1);
    EXPECT_TRUE(Shows("not at level 1"));
    EXPECT_EQ(GetUser()->profile.headId, 102u);
    Pass(1600);
    TapHead(0);
    EXPECT_EQ(GetUser()->profile.headId, 2u);

    Tap(*FindWindow(kFuncChangeHead)->Find(6));
    EXPECT_TRUE(!FindWindow(kFuncChangeHead) && Card()->IsVisible());
    EXPECT_EQ(Card()->Find<engine::ImageView>(2)->GetFrame().GetSize(), engine::FindFrame("decorate_04.png").GetSize());
}

TEST_F(UserInfoTest, ATabThatTheFingerLeavesGivesItsLookBack) {
    ASSERT_TRUE(EnterGame() && OpenWindow(kFuncChangeHead));
    const engine::Node& caption = *FindShownText(*Windows(), LanStringFind("UI_HEAD_TAB_SPECIAL"));
    const float restingX = caption.Position().x;
    Pass(325);
    host.Press(caption.ToWorld(caption.Middle()));
    // A pressed tab shifts its caption, which makes the caption's position a measure of the
    // pressed look.
    EXPECT_NE(caption.Position().x, restingX);
    host.Lift({10, 300});
    EXPECT_EQ(caption.Position().x, restingX);
    EXPECT_FALSE(Shows("HEAD_NOT_OPEN")) << "the special heads are not shown";
}

TEST_F(UserInfoTest, StaminaIsBoughtAfterAQuestionAndAWaitForTheAnswer) {
    ASSERT_TRUE(EnterGame());
    // A copy taken before the purchase, against which the server's new figures are measured.
    const localserver::PlayerState before = Player();
    const std::vector<int>& prices = GetUser()->GetVipInfo()->buyBp;
    ShowBuyBp(Windows());
    // The question names the price, the amount, the purchases already made and how many are
    // possible, one for each price in the list.
    EXPECT_TRUE(ShowsFormat("UI_SHORTCUT_BUY_BP", prices[0], GetBuyBPCount(), 0, prices.size()));
    KeepPicture("buy-stamina");

    ASSERT_TRUE(TapText("UI_GET_BP"));
    // The client must be waiting from the tap until the answer, and no longer after it.
    EXPECT_FALSE(App()->Link().AwaitedReplies().IsEmpty());
    ASSERT_TRUE(Await([] { return Shows("UI_BUY_SUCCESS"); }));
    EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
    EXPECT_EQ(Player().stamina, before.stamina + GetBuyBPCount());
    EXPECT_EQ(Player().diamonds, before.diamonds - prices[0]);
}

TEST_F(UserInfoTest, StaminaThatCannotBeBoughtIsExplained) {
    // The first two VIP rows allow one purchase and the third allows two, so the causes of a
    // refusal can be reached one after another.
    WriteFile("vip.csv", "ID,needRMB,vecBuyBpDiamond,handRate\n1,0,50,1|1\n2,10,50,1|1\n3,20,50;60,1|1\n");
    ASSERT_TRUE(EnterGame());
    CGameUser& user = *GetUser();
    const auto tells = [](const std::string& text) {
        ShowBuyBp(Windows());
        return Shows(text);
    };
    user.data.diamonds = 49;
    EXPECT_TRUE(tells("UI_NOR_RMB"));
    // The limit is reported before the lack of diamonds, still 49. The hint names level 2, as
    // level 1 also allows a single purchase and would not help.
    user.stamina.purchases = 1;
    EXPECT_TRUE(tells(FormatText(LanStringFind("UI_UP_VIP_TIP"), 2)));
    user.AddRewardVip(20);
    // Both purchases of the highest level are used up, so there is no better level to suggest.
    user.stamina.purchases = 2;
    EXPECT_TRUE(tells("UI_BUY_BP_COUNT"));
    // Full stamina comes before the other reasons, which all still apply here.
    user.stamina.points = GetMaxBp();
    EXPECT_TRUE(tells("UI_BUY_BP_MAX"));
}

TEST_F(UserInfoTest, TheWindowsOpenOnEveryScreenInBothLanguages) {
    for (const engine::Size size : kDesignSizes) {
        if (size.width == 1024) UseChinese();
        if (size.width == 1136) saveFontID(1);
        // The screen is set before the game starts, and ExitApp ends each round, so the next size
        // meets a new start.
        UseScreen(size);
        ASSERT_TRUE(EnterGame() && Reopen());
        KeepPicture("user-info");
        ASSERT_TRUE(TapText("UserInfo_babel_17"));
        KeepPicture("rename");
        ASSERT_TRUE(TapText("BUTTON_CANCEL") && TapText("UserInfo_babel_16") && TapText("UI_HEAD_TAB_SPECIAL"));
        KeepPicture("heads");
        ExitApp();
    }
}

}  // namespace
