// Who wins a duel, and when it ends.

#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/lbs/lbs_fight_room.h"
#include "common/systems/lbs/lbs_system.h"
#include "tests/common/rules_test.h"

namespace {

// Entries are indexes into the user's heroes, so hero 102 takes the first place and 101 the
// second.
constexpr LineUp kTeam = {1, 0, kNoHero, kNoHero, kNoHero};

class LbsRulesTest : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(RulesTest::SetUp());
        // Both sides get the same heroes and line-up, so neither has an advantage.
        for (CGameUser** user : {&left, &right}) {
            *user = World()->CreateUser();
            for (const int npcId : {101, 102}) (*user)->GetHeroes().AddHero(HeroSystem_Shared()->CreateNpc(npcId));
            (*user)->lbs.lineUp = kTeam;
        }
        map = MapSystem_Shared()->CreateMap(CGsLBSMgr::GetMapId());
        ASSERT_TRUE(map);
        map->type = kMapDuel;
        room = std::make_shared<LBSFightRoom>(*left, *right);
        left->lbs.fightRoom = right->lbs.fightRoom = room;
        // Comes last, since the room needs the line-ups, the map type and both users' links to it
        // in place.
        room->EnterFight(*map);
    }

    static void Kill(const CGameUser& user) {
        for (CGameNpc* hero : user.GetHeroes().Heroes()) {
            // Health is set to 0 first, then Die reports the death. The room decides on that
            // report, without waiting for a tick.
            hero->data.hp = 0;
            hero->Die(nullptr, 0);
        }
    }
    void Expect(int state, int result) const {
        EXPECT_EQ(room->GetState(), state);
        EXPECT_EQ(room->GetResult(), result);
    }

    CGameUser* left = nullptr;
    CGameUser* right = nullptr;
    CMap* map = nullptr;
    std::shared_ptr<LBSFightRoom> room;
};

TEST_F(LbsRulesTest, AllStandAtTheirStationsAndGoHomeAsTheyWere) {
    const CGameNpc& first = *left->GetHeroes().GetHero(kTeam[0]);
    const CGameNpc& rival = *right->GetHeroes().GetHero(kTeam[1]);
    EXPECT_EQ(left->GetServerFightHero(), &first);
    EXPECT_EQ(first.position.x, LBSSystem_Shared()->GetLeftStations()[0].x);
    EXPECT_EQ(rival.position.x, LBSSystem_Shared()->GetRightStations()[1].x);
    // Formation slots count from 1, stations from 0.
    EXPECT_EQ(rival.formationSlot, 2);
    EXPECT_EQ(rival.master, right);
    EXPECT_TRUE(rival.GetAI() && first.GetAI());

    room->LeaveFight(*right);
    // Leaving takes the hero off the map and removes his AI, but he keeps his master.
    EXPECT_FALSE(rival.GetMap() || rival.GetAI() || right->lbs.fightRoom);
    EXPECT_EQ(rival.master, right);
    EXPECT_EQ(rival.side, 0);
    // No time has passed yet, so leaving breaks the duel off instead of losing it.
    Expect(LBSFightRoom::kBroken, 0);
    room->LeaveFight(*left);
    room->CheckOver();
    Expect(LBSFightRoom::kClosed, 0);
}

TEST_F(LbsRulesTest, TheFirstEndIsTheOnlyOne) {
    // Long enough to get past the start, after which a death counts.
    room->Tick(4000);
    Kill(*left);
    // Result 1 means that the left side lost.
    Expect(LBSFightRoom::kDecided, 1);
    EXPECT_EQ(room->GetTimer(), 0);
    Kill(*right);
    room->LeaveFight(*right);
    // The right side dies and leaves as well, but the decision stands.
    Expect(LBSFightRoom::kDecided, 1);
    // A decided room stays open for a while and then closes by itself, keeping its result.
    room->Tick(120001);
    Expect(LBSFightRoom::kClosed, 1);
}

TEST_F(LbsRulesTest, WhoLeavesLaterLosesAndTimeMakesNobodyWin) {
    // Just over three seconds are enough for leaving to count as a defeat.
    room->Tick(3001);
    room->LeaveFight(*left);
    Expect(LBSFightRoom::kDecided, 1);

    LBSFightRoom other(*left, *right);
    other.EnterFight(*map);
    // After 89 seconds the duel still runs; the next tick completes 90 and ends it without a
    // winner.
    for (int second = 0; second < 89; ++second) other.Tick(1000);
    EXPECT_TRUE(other.IsFighting());
    other.Tick(1000);
    EXPECT_EQ(other.GetState(), LBSFightRoom::kTimeUp);
    EXPECT_EQ(other.GetResult(), LBSFightRoom::kNoResult);
    other.LeaveFight(*left);
    EXPECT_EQ(other.GetResult(), LBSFightRoom::kNoResult);
    other.LeaveFight(*right);
}

}  // namespace
