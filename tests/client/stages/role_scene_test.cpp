/*
 * Drives the screen on which a new player waits in the queue and chooses a name, through taps and
 * typed text as a player would. ReachNameEntry logs in up to the point where the confirm button
 * shows; the helpers for the entry and its box rely on that. The tests then follow a name to the
 * game, to a refusal or to a silent server, and the queue tip from place to place.
 */
#include "client/stages/role/role_scene.h"

#include "engine/widgets/edit_box.h"
#include "tests/client/online_test.h"

namespace {

class RoleSceneTest : public OnlineTest {
protected:
    bool ReachNameEntry() {
        return ChooseServer() && BeginLogin() && Await([] { return Shows("UI_CREATE_NAME_OK"); });
    }
    // Dereferenced without a check, so it may be used only while the name entry is on the running
    // scene.
    static engine::Node& Entry() { return *engine::RunningScene()->Child(9998); }
    static engine::EditBox& NameBox() { return *Entry().Find<engine::EditBox>(1); }
    static bool ShowsPlace(int place) { return Shows(FormatText(LanStringFind("UI_WAIT"), place)); }

    bool Submit(const std::string& name) {
        NameBox().SetText("");
        // The tap gives the box the focus; typed text goes to the host, not to a particular box.
        Tap(NameBox());
        host.Type(name);
        return TapText("UI_CREATE_NAME_OK");
    }
};

TEST_F(RoleSceneTest, AProposedNameLeadsIntoTheGame) {
    ASSERT_TRUE(ReachNameEntry());
    const std::string first = NameBox().GetText();
    // A new proposal may happen to equal the old one, so up to three taps are allowed.
    for (int tap = 0; tap < 3 && NameBox().GetText() == first; ++tap) Tap(*Entry().Find(3));
    const std::string name = NameBox().GetText();
    EXPECT_NE(name, first);

    ASSERT_TRUE(TapText("UI_CREATE_NAME_OK"));
    ASSERT_TRUE(Await([] { return GetUser() != nullptr; }) && Settle());
    EXPECT_EQ(GetUser()->name, name);
    EXPECT_FALSE(engine::FindFrame("quor.png"));
}

TEST_F(RoleSceneTest, ARefusedNameCanBeCorrected) {
    ASSERT_TRUE(servers.AddAccount("namesake", "first come") && servers.AddRole("namesake", 1, "Roland"));
    ASSERT_TRUE(ReachNameEntry());
    for (const char* refused : {"Al", "admin", "Roland"}) {
        SCOPED_TRACE(refused);
        ASSERT_TRUE(Submit(refused) && Await([] { return Shows("UI_CHANGE_ERROR"); }));
        EXPECT_FALSE(Shows("UI_SETNAME_LOADING_RES"));
        // The refused text must stay in the box so that the player can correct it.
        EXPECT_EQ(NameBox().GetText(), refused);
        ASSERT_TRUE(TapBox());
    }
    ASSERT_TRUE(Submit("Rolandina") && Await([] { return GetUser() != nullptr; }));
    // Only the first seven of the nine letters are kept, which still differs from the taken
    // "Roland".
    EXPECT_EQ(GetUser()->name, "Rolandi");
}

TEST_F(RoleSceneTest, ASilentServerEndsTheWaitWithAWayBack) {
    ASSERT_TRUE(ReachNameEntry());
    // Added only now, since the step it silences begins with the submitted name.
    servers.AddFault({Step::kCreateRole, Fault::kSilence});
    ASSERT_TRUE(Submit(kRole) && Settle());
    EXPECT_TRUE(Shows("UI_SETNAME_LOADING_RES"));
    EXPECT_FALSE(Shows("UI_CREATE_NAME_OK"));
    KeepPicture("role-loading");

    ASSERT_TRUE(AwaitOverTime(95, [] { return !Boxes().empty(); }) && TapBox());
    EXPECT_TRUE(StartStage().IsCurrent());
}

TEST_F(RoleSceneTest, TheQueueTipFollowsThePlaceAndComesBack) {
    servers.SetQueueLength(12);
    ASSERT_TRUE(ChooseServer() && BeginLogin() && Await([] { return ShowsPlace(12); }));
    KeepPicture("role-queue");
    servers.SetQueueLength(3);
    ASSERT_TRUE(Await([] { return ShowsPlace(3); }));
    servers.SetQueueLength(0);
    ASSERT_TRUE(Await([] { return Shows("UI_CREATE_NAME_OK"); }));
    EXPECT_FALSE(ShowsPlace(3));

    // Called directly while the name entry is open, to show that the tip, hidden since the queue
    // ended, can return. The cast requires the stage's scene to be this one.
    static_cast<CGameCreateCharScene*>(RoleStage().GetScene())->updateWaitTip(7);
    EXPECT_TRUE(ShowsPlace(7));
}

TEST_F(RoleSceneTest, TheNameEntryIsShownOnEveryScreenInBothLanguages) {
    for (const engine::Size size : kDesignSizes) {
        // The language changes before the login for this size starts the client; ExitApp below
        // makes the next size begin with a new one.
        if (size.width == 960) UseChinese();
        UseScreen(size);
        ASSERT_TRUE(ReachNameEntry());
        KeepPicture("role");
        ExitApp();
        Frame();
    }
}

}  // namespace
