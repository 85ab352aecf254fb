/*
 * Plays the group windows against a local server: the tests log in, open the list or the raising
 * window, tap by text or tag, and compare what is shown with the player's own data. Several of
 * them write straight into the client's copy of a group, a hero or the bonuses, while the server
 * keeps its own values. So the order matters: answers have to arrive before such a write, or they
 * would overwrite it. Group() and Chance() read afresh at each call, so they follow the model and
 * the window as these change.
 */
#include "client/ui/hero/groups/groups.h"

#include "client/ui/framework/grid_list.h"
#include "client/ui/hero/groups/group_up.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/group_table.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user_events.h"
#include "common/systems/group/group_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "localserver/areas.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

constexpr uint16_t kGroup = 1;
constexpr uint32_t kKnightsStone = 3101;

class GroupsTest : public OnlineTest {
protected:
    // A failed assertion leaves just this helper, not the test that called it, hence
    // ASSERT_NO_FATAL_FAILURE around the calls.
    void Enter(int serverId = localserver::kVeteransServer) {
        ASSERT_TRUE(ChooseServer(serverId) && BeginLogin() && AwaitGame());
    }
    // Needs a player who is in the game, since the result of the search is dereferenced unchecked.
    // Don't keep the reference over a reconnect; ask again.
    static GroupUserInfo& Group() { return *CGsGroupMgr::FindGroup(*GetUser(), kGroup); }
    static int Stones() { return GetUser()->GetBags().GetItemCount(kKnightsStone); }
    // The raising window has to be open, as its text is read without a check.
    static std::string Chance() { return FindWindow(kFuncGroupUp)->Find<Text>(45)->GetText(); }
};

TEST_F(GroupsTest, TheListPutsActiveGroupsFirstAndOpensOnlyThoseThatCanBeRaised) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ShowGroups();
    Frame();
    const std::string first = Group().row->name;
    EXPECT_TRUE(Shows(LevelText(1) + " " + first));
    // A locked group swallows the tap: the button is there, but no raising window may follow.
    ASSERT_TRUE(TapText("UI_GROUP_LOCKED"));
    EXPECT_FALSE(FindWindow(kFuncGroupUp));
    ASSERT_TRUE(TapText("UI_GROUP_RAISE"));
    Frame();
    EXPECT_TRUE(FindWindow(kFuncGroupUp));
    FindWindow(kFuncGroupUp)->CloseUI();

    ShowGroups(104);  // the hero only belongs to the second one
    Frame();
    EXPECT_FALSE(Shows(LevelText(1) + " " + first));

    // After a reconnect it shows what the server sends about the bonds, which arrives after the player's record.
    ShowGroups();
    // Only the client believes in level 9. Seeing level 1 again after the reconnect proves that
    // the list was drawn from the server's data and not from what was left over.
    Group().level = 9;
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    Frame();
    EXPECT_TRUE(Shows(LevelText(1) + " " + first));
}

TEST_F(GroupsTest, TheListPromisesWhatTheHeroesHaveInAFight) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    CHeroContainer& heroes = GetUser()->GetHeroes();
    std::vector<CGameNpc*> team;
    for (const int npcId : Group().row->heroIds) team.push_back(heroes.FindHeroByIndex(npcId));
    // A reference, so it follows each recalculation below, while alone keeps a copy of the first
    // result.
    const int& attack = team[0]->data[kAttrPhyA].additions;
    // The bonus is measured as a difference: first without the group, then with it active and its
    // fight values added. If attack were 500 alone and 560 together, the list would have to
    // promise 60.
    Group().active = false;
    heroes.RefreshBonuses();
    const int alone = attack;
    Group().active = true;
    heroes.RefreshBonuses();
    GroupSystem_Shared()->GetFightTemp(GetUser()->GetGroups(), team);
    team[0]->AddFightTemp();
    EXPECT_GT(attack, alone);
    ShowGroups();
    Frame();
    EXPECT_TRUE(Shows(FormatText(LanStringFind("UI_GROUP_ATTR_16"), attack - alone))) << attack - alone;
}

TEST_F(GroupsTest, StonesRaiseTheChanceAndComeBackAndAnAttemptTakesThem) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ShowGroupUp(kGroup);
    Frame();
    const int owned = Stones();
    const std::string none = Chance();
    // Choosing stones changes the chance shown, but the stones are not spent before the attempt.
    for (int tap = 0; tap < 3; ++tap) ASSERT_TRUE(TapText("UI_GROUP_TIP_5"));
    Pass(400);
    const std::string chance = Chance();
    EXPECT_NE(chance, none);
    ASSERT_TRUE(servers.Give(kRole, localserver::Gift::kDiamonds, 1) && Settle());
    EXPECT_EQ(Chance(), chance);  // other news leaves the choice alone
    Tap(*FindWindow(kFuncGroupUp)->Find(33));
    Pass(400);
    EXPECT_NE(Chance(), chance);
    EXPECT_EQ(Stones(), owned);

    // The lower colour exists on the client only, so the refusal can be told from one by the
    // server. The message box it leaves is tapped away before the next attempt.
    GetUser()->GetHeroes().FindHeroByIndex(102)->data.colorLevel = 1;
    Tap(*FindWindow(kFuncGroupUp)->Find(50));
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Stones(), owned);  // refused here: a hero's colour is too low
    EXPECT_TRUE(TapBox());
    GetUser()->GetHeroes().FindHeroByIndex(102)->data.colorLevel = 11;

    const int level = Group().level;
    const float luck = Group().luck;
    Tap(*FindWindow(kFuncGroupUp)->Find(50));
    ASSERT_TRUE(Settle());
    // The outcome is drawn by chance, so either result will do: a success adds one level, a
    // failure adds luck.
    EXPECT_TRUE(Group().level == level + 1 || Group().luck > luck);
    // The stones of the three ids are added up, so the check doesn't depend on which of them the
    // attempt took.
    EXPECT_LT(GetUser()->GetBags().GetItemCount(3101) + GetUser()->GetBags().GetItemCount(3102) +
                  GetUser()->GetBags().GetItemCount(3103),
              1200);
    // The attempt empties the choice, which brings back the text from before the first stone.
    EXPECT_EQ(Chance(), none);
    KeepPicture("groups-result");
}

// A player who relies on it would lose their stones.
TEST_F(GroupsTest, LuckThatANewDayHasTakenIsNotShownAnyMore) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ShowGroupUp(kGroup);
    ASSERT_TRUE(Settle());  // the server has sent the luck
    Group().luck = 100;
    ASSERT_TRUE(TapText("UI_GROUP_TIP_5"));
    EXPECT_EQ(Chance(), "100.00%");
    // The new day comes in two parts, the changed model and the event about it. The next stone
    // must then be reckoned from a luck of 0, although the window had already shown a full 100%.
    Group().luck = 0;
    Broadcast(EV_UserCrossDay, GetUser(), kDailyCountersReset);
    Pass(400);
    ASSERT_TRUE(TapText("UI_GROUP_TIP_5"));
    EXPECT_NE(Chance(), "100.00%");
}

TEST_F(GroupsTest, ABeginnerIsToldTheLevelThatOpensThem) {
    // This server's player is below the level that the list asks for, so a message naming level 20
    // takes the place of the window.
    ASSERT_NO_FATAL_FAILURE(Enter(1));
    ShowGroups();
    Frame();
    EXPECT_FALSE(FindWindow(kFuncGroups));
    EXPECT_TRUE(Shows(FormatText(LanStringFind("WORLDBOSS_NOT_LEVEL"), 20)));
}

}  // namespace
