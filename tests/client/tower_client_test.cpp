// The player's climb, against the local servers.

#include "client/systems/tower_client.h"

#include "client/scene/battle/map_client.h"
#include "client/systems/family_client.h"
#include "client/systems/garrison_client.h"
#include "client/ui/framework/windows.h"
#include "common/model/creature/npc.h"
#include "common/systems/family/family.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

// Every test starts inside a fight that roster heroes 0 and 1 have begun; kNoHero marks an empty
// place, and the second part of a team is the hired hero, empty here.
class TowerOnlineTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        ASSERT_TRUE(Fight({{0, 1, kNoHero, kNoHero, kNoHero}, {}}));
    }

    static CBabelHeroInfo& Climb() { return GetUser()->GetBabel(); }
    // Waits only until there is a map, so an earlier fight has to be left first or this returns at
    // once.
    bool Fight(const SFightTeam& team) {
        BabelSystem()->Send_SaveInfo(team);
        return Await([] { return MapSystem()->GetCurMap() != nullptr; });
    }
    // Kills the enemies on the client alone and sends the report without waiting for the answer,
    // so a caller can cut the connection before it arrives.
    static void Win() {
        for (const COwnedNpc& enemy : Climb().enemies) {
            if (!enemy.Get()->IsDead()) enemy.Get()->Die(nullptr, 0);
        }
        BabelSystem()->Send_Result(*MapSystem()->GetCurMap());
    }
    // True when the climb stands on floor 2, which also holds for a second call that no longer
    // moves it.
    bool TakeChest() {
        BabelSystem()->Send_GetReward();
        return Settle() && Climb().floor == 2;
    }
    // The hero that the first member with a garrison has left there, for the second place.
    static SHire OfferOfTheFamily() {
        for (const FamilyInfo::Member& member : GetUser()->family.record->members) {
            for (const FamilyGarrisonInfo& place : member->garrison) {
                if (!place.IsEmpty()) return {member->id, place.heroId, 1};
            }
        }
        return {};
    }
};

TEST_F(TowerOnlineTest, AFightGoesOnOverALostConnection) {
    const CGameNpc* enemy = Climb().enemies[0].Get();
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    // The same object, so the reconnect has kept the running fight and not built it again.
    EXPECT_EQ(Climb().enemies[0].Get(), enemy);
    Win();
    MapSystem()->Leave();
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(TakeChest());
    EXPECT_TRUE(TakeChest());  // and gets nothing more
}

TEST_F(TowerOnlineTest, AReportThatWasLostIsToldAgain) {
    Win();
    EXPECT_EQ(GetUser()->tower.bestFloor, 1);
    // Win() hasn't waited, so the report is lost here. The chest can be had later only if the
    // client reports the win again.
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    MapSystem()->Leave();
    EXPECT_TRUE(GetUser()->tower.floorDone);
    EXPECT_TRUE(TakeChest());
}

TEST_F(TowerOnlineTest, AResetHandsOverTheChestThatStillWaits) {
    Win();
    MapSystem()->Leave();
    ASSERT_TRUE(Settle() && OpenWindow(kFuncTower));
    Pass(600);
    ASSERT_TRUE(TapText("UI_BABEL_RESET"));
    Pass(300);
    ASSERT_TRUE(TapText("BUTTON_OK") && Settle());
    EXPECT_EQ(Climb().floor, 1);
    EXPECT_FALSE(Climb().IsFaight());
    EXPECT_GT(GetUser()->tower.patches, 0);
    EXPECT_TRUE(Shows("UI_BABEL_GAIN"));
}

TEST_F(TowerOnlineTest, AFightThatBeginsOverALostConnectionHasItsOwnTeam) {
    MapSystem()->Leave();
    ASSERT_TRUE(DropConnection());
    BabelSystem()->Send_SaveInfo({{2, 3, kNoHero, kNoHero, kNoHero}, {}});
    ASSERT_TRUE(AwaitReconnect() && MapSystem()->GetCurMap());
    // 2 and 3 are the team sent while cut off; 0 and 1 from the setup would mean that the old
    // line-up had come back.
    EXPECT_EQ(Climb().lineUp, LineUp({2, 3, kNoHero, kNoHero, kNoHero}));
    Win();
    MapSystem()->Leave();
    EXPECT_TRUE(Settle() && TakeChest());
}

TEST_F(TowerOnlineTest, AWinThatTheServerRefusesIsNone) {
    // Changes the client's line-up after the server has been told 0 and 1, so the report no longer
    // fits. The client counts the floor as finished until the answer takes it back.
    Climb().lineUp = {2, kNoHero, kNoHero, kNoHero, kNoHero};
    Win();
    EXPECT_TRUE(Climb().IsFinishFloor());
    ASSERT_TRUE(Settle());
    MapSystem()->Leave();
    EXPECT_FALSE(Climb().IsFinishFloor() || GetUser()->tower.floorDone);
    ASSERT_TRUE(Fight({{0, 1, kNoHero, kNoHero, kNoHero}, {}}));
    EXPECT_FALSE(Climb().enemies[0].Get()->IsDead());
}

TEST_F(TowerOnlineTest, AHiredHeroClimbsAlongUntilTheReset) {
    MapSystem()->Leave();
    for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
        if (family.name == "Hearth") FamilyMgrSystem()->Send_JoinFamily(family.id);
    }
    ASSERT_TRUE(Settle());
    const SHire hire = OfferOfTheFamily();
    ASSERT_TRUE(hire.IsSet());
    Garrisons()->Send_GarrisonHero(hire, kLineUpTower);
    ASSERT_TRUE(Settle());

    // The hire's own place is 1, so that place stays kNoHero in the line-up. Once he is dead, hero
    // 1 moves up and the line-up reads 0, 1.
    const SFightTeam team = {{0, kNoHero, 1, kNoHero, kNoHero}, hire};
    ASSERT_TRUE(Fight(team));
    CGameNpc* hired = Climb().hire.hero.Get();
    ASSERT_TRUE(hired);
    EXPECT_EQ(hired->GetMap(), MapSystem()->GetCurMap());
    const int combat = Climb().hire.combat;
    EXPECT_EQ(combat, static_cast<int>(FindGarrison(*GetUser(), hire.memberId, hire.heroId)->combat));
    // Half health is set before the win, so that the next fight, after a reconnect, can show that
    // it was kept.
    hired->data.SetNowHpRate(0.5f);
    Win();
    MapSystem()->Leave();
    ASSERT_TRUE(Settle() && TakeChest());

    // The family may lose the hero now, because the servers' copy continues to fight.
    FamilyMgrSystem()->Send_LeaveFamily();
    ASSERT_TRUE(Settle() && DropConnection() && AwaitReconnect());
    EXPECT_EQ(Climb().hire.combat, combat);
    ASSERT_TRUE(Fight(team));
    hired = Climb().hire.hero.Get();
    ASSERT_TRUE(hired);
    EXPECT_EQ(hired->GetMap(), MapSystem()->GetCurMap());
    EXPECT_NEAR(hired->data.GetNowHpRate(), 0.5f, 0.01f);
    hired->Die(nullptr, 0);
    // No win this time: the report has to carry the hired hero's death, which must still be known
    // after the reconnect.
    BabelSystem()->Send_Result(*MapSystem()->GetCurMap());
    MapSystem()->Leave();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Climb().lineUp, LineUp({0, 1, kNoHero, kNoHero, kNoHero}));
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_TRUE(Climb().hire.state.dead);

    BabelSystem()->Send_Reset();
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(Climb().hire.IsSet());
}

}  // namespace
