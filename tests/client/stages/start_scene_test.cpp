/*
 * Follows the title screen from the notice through the account dialog to the entry into the game,
 * including the ways back after a failure. OpenTitle restarts the client each time, so notices,
 * saved logins and the switch for the automatic login are set before it. The helpers of TitleTest
 * do the tapping and typing, and the tests check which window is in front.
 */
#include "client/stages/start/saved_login.h"
#include "client/stages/start/title_picture.h"
#include "engine/scrolling/scroll_view.h"
#include "qo_lib/http.h"
#include "tests/client/stages/title_test.h"

namespace {

TEST_F(TitleTest, TheNoticeComesBeforeTheAccountDialog) {
    // A single separator isn't enough for a notice, so the account dialog comes at once. The text
    // below has three: its first part is dropped and the second becomes the title.
    CGameNotice::setNotice("only one#sign");
    ASSERT_TRUE(OpenTitle());
    EXPECT_TRUE(AsksForAccount());

    CGameNotice::setNotice("dropped#News#first#" + std::string(2000, 'w'));
    ASSERT_TRUE(OpenTitle());
    EXPECT_TRUE(Shows("News"));
    EXPECT_FALSE(AsksForAccount());
    const engine::ScrollView& page = *ShownNodes<engine::ScrollView>().at(0);
    // The 2000 letters must be wrapped and make the page higher than its window, so that it can be
    // scrolled.
    EXPECT_GT(page.ContentSize().height, page.Height());

    ASSERT_TRUE(TapText("Announ_Label_24"));
    Pass(200);
    EXPECT_FALSE(Shows("News"));
    EXPECT_TRUE(AsksForAccount());
}

TEST_F(TitleTest, AFailedLoginGivesThePanelBack) {
    ASSERT_TRUE(LogIn());
    const auto enterInVain = [this] {
        // A failed ASSERT leaves only this lambda; the test itself goes on.
        ASSERT_TRUE(TapText("ENTER_GAME") && AwaitOverTime(120, [] { return !Boxes().empty(); }));
        EXPECT_TRUE(TapBox());
        EXPECT_FALSE(Shows("UI_SETNAME_LOADING_RES") || AsksForAccount());
    };
    servers.SetReachable(Server::kLogin, false);
    enterInVain();
    servers.SetReachable(Server::kLogin, true);
    for (const Fault::Kind kind : {Fault::kDrop, Fault::kSilence, Fault::kRefuse}) {
        // Code 99 is not the one for a wrong password, so even the refusal must not bring back the
        // account dialog.
        servers.AddFault({Step::kLogin, kind, 99});
        enterInVain();
    }
    // Nothing here puts the host back, yet the next attempt has to reach the role stage.
    ServerAreas().chosen.host.clear();  // fails on the spot
    enterInVain();

    ASSERT_TRUE(TapText("ENTER_GAME"));
    EXPECT_TRUE(Shows("UI_SETNAME_LOADING_RES"));
    EXPECT_FALSE(Shows("ENTER_GAME"));
    EXPECT_TRUE(AwaitRoleStage());
}

TEST_F(TitleTest, APasswordThatNoLongerHoldsLeadsBackToTheAccountDialog) {
    ASSERT_TRUE(LogIn());
    servers.AddFault({Step::kLogin, Fault::kRefuse, ELR_USER_PASSWORD_WRONG});
    ASSERT_TRUE(TapText("ENTER_GAME") && AwaitText("ELR_USER_PASSWORD_WRONG") && TapBox());
    // No text is typed again: the dialog must still hold the account. The fault is spent, so the
    // same password now passes.
    ASSERT_TRUE(TapText("UI_LOGIN_LOGIN") && Await([] { return !AsksForAccount(); }));
    EXPECT_TRUE(TapText("ENTER_GAME") && AwaitRoleStage());
}

TEST_F(TitleTest, AnUnfinishedChannelLoginIsExplainedAndBegunAnew) {
    UseSdk(true);
    ASSERT_TRUE(OpenTitle());
    EXPECT_FALSE(AsksForAccount());
    ASSERT_TRUE(TapText("ENTER_GAME") && AwaitText("MSG_CHANNEL_LOGIN_UNFINISHED") && TapText("BUTTON_OK"));
    ASSERT_TRUE(AwaitOverTime(30, [] { return PluginsMgr()->GetLoginState() == kLoginConfirmed; }));
    EXPECT_TRUE(TapText("ENTER_GAME") && AwaitRoleStage());
    // The server is recorded by the time a name is asked for, before the player is in the game.
    EXPECT_EQ(GetServerRecord(), GetServerId());
}

TEST_F(TitleTest, AfterASwitchOfTheFontItLogsInByItselfOnce) {
    WriteLocalLoginData({2, kName, "outdated"});
    setAutoLogin(true);
    // The outdated password fails once. After the box is closed nothing may try again by itself,
    // and the account dialog is open.
    ASSERT_TRUE(OpenTitle() && AwaitText("ELR_USER_PASSWORD_WRONG") && TapBox() && Settle());
    EXPECT_TRUE(Boxes().empty() && AsksForAccount());

    WriteLocalLoginData({2, kName, kSecret});
    ForgetFontSwitch();
    // The first attempt has used up the flag, so it is set again before the client starts. This
    // time no button is tapped by the test, and server 2 comes from the saved login.
    setAutoLogin(true);
    ExitApp();
    ASSERT_TRUE(StartApp() && AwaitGame());
    EXPECT_EQ(Player().serverId, 2);
    EXPECT_TRUE(GetChangeOver());
    EXPECT_FALSE(GetAutoLogin());
}

TEST_F(TitleTest, ItStandsStillWithoutItsShaderAndOutlivesTheClient) {
    ASSERT_TRUE(LogIn());
    EXPECT_TRUE(ShownNodes<CTitlePicture>().at(0)->GetMaterial());
    WriteFile("res/plist/userzhuce.plist", "damaged");
    ExitApp();
    setAutoLogin(true);
    // The client has ended but its title is still shown, and its buttons must bear a tap. They are
    // found by the words on them instead of by text keys.
    EXPECT_TRUE(TapText("Enter Game") && TapText("Change"));

    // Replaces the old title, which is thus taken down after its client.
    engine::ShowScene(engine::create<engine::Scene>());
    Pass(50);
    ForgetFontSwitch();
    ASSERT_TRUE(OpenTitle());
    // The file damaged above is read anew, so the picture has to do without a material.
    EXPECT_FALSE(ShownNodes<CTitlePicture>().at(0)->GetMaterial());
}

TEST_F(TitleTest, EveryWindowOpensOnEachScreenInBothLanguages) {
    std::string notice;
    qo_lib::QoHttpClient().Get(FormatText("http://127.0.0.1:%d/orvik/android/notice", ports.update), notice);
    // Set once for all sizes: the notice must appear again each time the title opens.
    CGameNotice::setNotice(notice);
    for (const engine::Size size : kDesignSizes) {
        UseScreen(size);
        if (size.width == 960) UseChinese();
        ASSERT_TRUE(OpenTitle());
        KeepPicture("notice");
        ASSERT_TRUE(TapText("Announ_Label_24"));
        Fill({kName, kSecret});
        KeepPicture("account");
        ASSERT_TRUE(TapText("UI_LOGIN_REGISTER"));
        KeepPicture("register");
        // Cancelling the registration must lead back to the account dialog with its entries
        // intact, as they are not filled in again before the login.
        ASSERT_TRUE(TapText("BUTTON_CANCEL") && Settle() && TapText("UI_LOGIN_LOGIN"));
        ASSERT_TRUE(Await([] { return !AsksForAccount(); }));
        KeepPicture("title");
        ASSERT_TRUE(TapText("UI_SELECT_AREA") && AwaitText("ALL_SERVERS"));
        KeepPicture("servers");
    }
}

}  // namespace
