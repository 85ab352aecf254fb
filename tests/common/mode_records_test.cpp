/*
 * Checks that the records of the tower, mining and the camp war survive the way between server and
 * client. Most tests keep two records, write a form of one to bytes, read it into the other and
 * look at what arrived. Some records own creatures made for the fight, so the number of objects in
 * the world is compared before and after to show that none is left behind. Fights are played by
 * setting states or killing creatures directly, and the records then have to report and tidy up
 * the outcome.
 */
#include "common/systems/camp_war/camp_war_user.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/tower/user_tower.h"
#include "qo_lib/lua.h"
#include "tests/common/account_test.h"
#include "tests/common/full_account.h"

namespace {

class ModeRecordsTest : public AccountTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        FillAccount(*user, 5, 0);
        // Brings the heroes to their computed values, since the tests below compare and divide
        // their hit points.
        for (CGameNpc* hero : user->GetHeroes().Heroes()) hero->ResumeInitState(true);
    }

    // Destruction is carried out later than it is asked for, so the pending ones are completed
    // before counting.
    static size_t CountObjects() {
        World()->RealDestroyObject();
        return World()->GetObjectCount();
    }

    CGameNpc& Hero(int slot) const { return *user->GetHeroes().GetHero(slot); }
};

TEST_F(ModeRecordsTest, TheTowerMakesItsEnemiesAndSendsThem) {
    Set("babel", "enter_max_floor", "10");
    Set("babel", "user_level", "0.5");
    Set("babel", "babel_level", "0.5");
    Set("babel", "user_star", "9");
    // Four enemies are the same on any floor, and the fifth names the floor it was made for: 210
    // means floor 10.
    ASSERT_TRUE(GameScript()->RunString("function GetBabelEnemy(floor) return 201, 202, 203, 204, 200 + floor end"));
    const size_t before = CountObjects();
    {
        CBabelHeroInfo server(*user), client(*user);
        server.RenewBabel();
        EXPECT_FALSE(server.IsFaight());
        // Twelve steps against a limit of ten: the tower must stop at floor 10.
        for (int i = 0; i < 12; ++i) server.SetNewFloor();
        server.enemyStates[0] = {0, 0, true};
        // Alive at a rate of zero, as rounding may leave it; the enemy then gets one hit point, so
        // that it doesn't arrive dead.
        server.enemyStates[1] = {0, 300, false};

        const std::string enemies = Written(FORM(server.SerializeEnemy));
        // The second reading has to replace the enemies of the first. Otherwise five creatures too
        // many would show in the count below.
        ASSERT_TRUE(Reads(enemies, FORM(client.SerializeEnemy)) && Reads(enemies, FORM(client.SerializeEnemy)));
        ASSERT_TRUE(Reads(Written(FORM(server.SerializeEnemyInfoDB)), FORM(client.SerializeEnemyInfoDB)));
        const CGameNpc& last = *client.enemies[4].Get();
        EXPECT_EQ(last.GetNpcId(), 210u);
        EXPECT_EQ(last.GetLevel(), 30);
        EXPECT_EQ(last.data.starLevel, 5);
        EXPECT_TRUE(last.IsHero());
        EXPECT_TRUE(client.enemies[0].Get()->IsDead());
        EXPECT_EQ(client.enemies[1].Get()->data.hp, 1);

        World()->DestroyObject(client.enemies[2].Get(), true);
        EXPECT_EQ(client.enemies[2].Get(), nullptr);
        // Five enemies on each side make ten, less the one that was destroyed.
        EXPECT_EQ(CountObjects(), before + 9);
    }
    EXPECT_EQ(CountObjects(), before);
}

TEST_F(ModeRecordsTest, AFighterWhoHasLostAnEffectIsWholeAtMost) {
    Hero(0).ResumeInitState(true);
    // Losing an effect can lower the maximum beneath the current hit points. The state taken from
    // such a fighter must still pass the check that a reader applies.
    Hero(0).data.SetNowHpRate(1.5f);
    EXPECT_TRUE(SBabelHeroState::Of(Hero(0)).IsPossible());
}

TEST_F(ModeRecordsTest, EveryFloorOfTheSampleTowerHasFiveEnemiesAtTheirStrength) {
    CBabelHeroInfo& tower = user->GetBabel();
    const int lastFloor = GetSpecialSetting("babel", "enter_max_floor");
    // With a limit of zero the loop would check nothing and the test would pass.
    ASSERT_GT(lastFloor, 0);
    while (tower.floor < lastFloor) {
        tower.SetNewFloor();
        // Taken before the recomputation: if a new floor left its enemies with stale values, the
        // sum would change below.
        const int hp = tower.GetEnemyHp();
        for (COwnedNpc& enemy : tower.enemies) {
            ASSERT_TRUE(enemy.Get()) << tower.floor;
            enemy.Get()->data.Recompute();
        }
        EXPECT_EQ(tower.GetEnemyHp(), hp);
    }
}

TEST_F(ModeRecordsTest, TheFallenLeaveTheTowerLineUpAndTheHiredHeroMovesUp) {
    CBabelHeroInfo& client = user->GetBabel();
    client.lineUp = {0, 1, 2, kNoHero, 4};
    // Place 3, counted from zero, is the gap in the line-up: the hired hero stands there without a
    // slot of the player's own.
    client.hire.position = 3;
    STowerEnd end, told;
    end.lineUp = client.lineUp;
    end.heroes = {{{0, 0, true}, {0, 0, true}, {0.5f, 250, false}}};
    end.enemies[1].dead = true;
    client.UpdateHeroInfo(end);

    CBabelHeroInfo server(*user);
    ASSERT_TRUE(Reads(Written(FORM(end.Serialize)), FORM(told.Serialize)));
    // The report names the second enemy alone. The first has to stay dead, so deaths are added to
    // those known and not overwritten.
    server.enemyStates[0].dead = true;
    server.UpdateHeroInfo(told);
    EXPECT_TRUE(server.heroStates.states[1].dead);
    EXPECT_EQ(server.heroStates.states[2].fury, 250);
    EXPECT_TRUE(server.enemyStates[0].dead && server.enemyStates[1].dead && !server.enemyStates[2].dead);

    client.RemoveDeadHeroInfo();
    // Two fallen heroes stood before the hired one, so it moves from 3 to 1, and its gap in the
    // line-up moves along.
    EXPECT_EQ(client.hire.position, 1);
    EXPECT_EQ(client.lineUp, (LineUp{2, kNoHero, 4, kNoHero, kNoHero}));

    // Slots from 0 to 127 are accepted as stored; 128, -7 and 999 lie outside and become empty
    // places.
    ASSERT_TRUE(Reads(Bytes(128, -7, 3, 999, 127), FORM(client.SerializeHeroIndexDB)));
    EXPECT_EQ(client.lineUp, (LineUp{kNoHero, kNoHero, 3, kNoHero, 127}));
    // The line-up has places 0 to 4, so 5 is read as no place at all.
    server.hire.position = 5;
    ASSERT_TRUE(Reads(Written(FORM(server.SerializeGarrison)), FORM(client.SerializeGarrison)));
    EXPECT_EQ(client.hire.position, -1);
}

TEST_F(ModeRecordsTest, APlunderMeetsCopiesOfTheMinersAndReportsItsFights) {
    CUserMiningInfo server(*user);
    CGsMiningInfoOne mine;
    mine.id = 9;
    ASSERT_TRUE(mine.SetHeroes(*user, {3, kNoHero, 4, kNoHero, kNoHero}));
    ASSERT_TRUE(Reads(Written(FORM(mine.Save)), FORM(server.plunder.mine.Load)));
    EXPECT_EQ(server.GetEnemyHp(), Hero(3).data.hp + Hero(4).data.hp);

    const size_t before = CountObjects();
    CUserMiningInfo& client = user->GetMining();
    ASSERT_TRUE(Reads(Written(FORM(server.SerializeSelfPlunder)), FORM(client.SerializeSelfPlunder)));
    EXPECT_EQ(client.GetEnemy(2)->GetNpcId(), Hero(4).GetNpcId());
    // An empty place of the mine stays empty, so an enemy's index is its place and not its rank
    // among the miners.
    EXPECT_EQ(client.GetEnemy(1), nullptr);

    client.lineUp = {0, 1, kNoHero, kNoHero, kNoHero};
    for (CGameNpc* fallen : {&Hero(0), client.GetEnemy(0), client.GetEnemy(2)}) fallen->Die(nullptr, 0);
    client.SaveHeroInfo();
    // The fight has to be recorded before the dead are removed, or the fallen hero would be
    // missing from the report's attackers.
    client.CreateFightInfo();
    client.RemoveDeadHeroInfo();
    EXPECT_TRUE(client.CheckPlunderOver());
    EXPECT_EQ(client.lineUp[0], 1);
    ASSERT_TRUE(Reads(Written(FORM(client.plunder.SerializeFight)), FORM(server.plunder.SerializeFight)));
    EXPECT_TRUE(server.plunder.fights.at(0).attackers.at(0).state.dead);
    // Two defenders for three places: the empty one between them isn't reported.
    EXPECT_EQ(server.plunder.fights[0].defenders.size(), 2u);

    // An empty mine ends the plunder, and reading it makes the client give up its copies.
    server.plunder.mine = {};
    ASSERT_TRUE(Reads(Written(FORM(server.SerializeSelfPlunder)), FORM(client.SerializeSelfPlunder)));
    EXPECT_EQ(CountObjects(), before);
}

TEST_F(ModeRecordsTest, MinesAndTheTenNewestPlundersTravel) {
    CUserMiningInfo server(*user);
    std::vector<CPlunderInfo> entries(11);
    for (uint32_t i = 0; i < entries.size(); ++i) {
        entries[i].id = entries[i].time = i + 1;
        entries[i].fights.resize(1);
        CGsMiningInfoOne mine;
        mine.id = i + 1;
        mine.heroSlots[0] = i;
        // Three mines are the limit, so the fourth and later ones are turned away.
        EXPECT_EQ(server.OpenMining(std::move(mine)), i < 3);
    }
    server.SetPlunderInfo(entries);
    Hero(1).stayState = kStayMining;
    // Mine 2 is worked by hero 1, who must be released with it.
    server.CloseMining(2);
    EXPECT_EQ(Hero(1).stayState, kStayFree);

    CUserMiningInfo& client = user->GetMining();
    // A mine that the server no longer has; reading must clear it and not merely add the others.
    client.mines[1].id = 2;
    ASSERT_TRUE(Reads(Written(FORM(server.SerializeMining)), FORM(client.SerializeMining)));
    EXPECT_TRUE(client.GetMining(3) && !client.GetMining(2));

    const std::string fights = Written(FORM(server.SerializePlunderFight, 5));
    EXPECT_TRUE(Reads(fights, FORM(client.SerializePlunderFight, 5)));  // of an entry that it doesn't know yet
    ASSERT_TRUE(Reads(Written(FORM(server.SerializePlunder)), FORM(client.SerializePlunder)));
    // The newest comes first and the list ends after ten, so ids 11 down to 2 arrive and 1 is
    // dropped.
    EXPECT_EQ(client.plunders.back().id, 2u);
    // The fights that came too early were read and dropped, not kept for later.
    EXPECT_FALSE(client.CheckHavePlunderFight(5));
    EXPECT_TRUE(Reads(fights, FORM(client.SerializePlunderFight, 5)) && client.CheckHavePlunderFight(5));
}

TEST_F(ModeRecordsTest, ACampWarTeamSharesItsHeroesWithThePlayersRecord) {
    CampWarUserData server, client;
    const std::vector<CGameNpc*> fighters = {&Hero(0), &Hero(1), &Hero(2)};
    const auto team = server.CreateFightTeam(*user, fighters);
    for (const auto& hero : team->heroes) hero->power = 100;
    team->SetHeroState(kCampHeroAttacking);
    // Three heroes of power 100 have 300 together, so 150 is half, which the client sees as a rate
    // of 0.5.
    team->SetTotleHp(150, {1, 0, 0});
    EXPECT_EQ(team->GetTotleHp(), 150);
    server.fightCount = 4;

    ASSERT_TRUE(Reads(Written(FORM(server.Serialize, 5)), FORM(client.Serialize, 5)));
    ASSERT_TRUE(Reads(Written(FORM(server.SerializeHero)), FORM(client.SerializeHero)));
    EXPECT_EQ(client.fightCount, 4);
    EXPECT_EQ(client.teams.at(0)->heroes.at(0)->hpRate, 0.5f);
    // The state was set through the team, yet the check for a single hero finds it: both look at
    // the same hero entry.
    EXPECT_EQ(client.CheckCreateFight({&Hero(1)}), CampWarUserData::kHeroBusy);
    client.RemoveAllFightTeam();
    EXPECT_EQ(client.CheckCreateFight(fighters), CampWarUserData::kHeroInCure);
    clock.Pass(60'000);
    EXPECT_EQ(client.CheckCreateFight(fighters), CampWarUserData::kCanFight);

    // An id without an entry is passed over, and asking for it answers idle without adding one.
    server.CureHero({Hero(0).GetNpcId(), 9999});
    EXPECT_EQ(server.GetHeroData(9999).state, kCampHeroIdle);
    EXPECT_EQ(server.heroes.size(), 3u);
    server.ResetHeroState();
    EXPECT_EQ(server.CheckCreateFight(fighters), CampWarUserData::kCanFight);
}

}  // namespace
