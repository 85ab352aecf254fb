/*
 * Checks the rules of the camp war: how teams lose hit points, how cities change hands, which ways
 * are open, how events are worded and how income is shared. Each fixture test has a fresh
 * CampWarMap built from the loaded settings. A city is driven by adding teams and calling Tick
 * with the test clock, because fights and safe periods end by time. Teams are shared pointers, so
 * a test can still inspect one after the city has changed or dropped it.
 */
#include "common/systems/camp_war/camp_war_camp.h"
#include "common/systems/camp_war/camp_war_city.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "tests/common/packet_bytes.h"
#include "tests/common/rules_test.h"

namespace {

using Team = CampWarCityData::Team;

constexpr int kOwn = 4;  // of camp 1, which it makes stronger by a fifth there
constexpr int kNeutral = 10;
constexpr int kCapital = 1;  // of camp 1; it can only be plundered

// Makes one hero for each power, at full health, so the team's hit points start as the sum of the
// powers. Teams that are later removed by owner need distinct owner ids.
Team MakeTeam(uint8_t camp, std::initializer_list<int> powers, uint64_t ownerId = 7) {
    auto team = std::make_shared<CampWarFightData>();
    team->ownerId = ownerId;
    team->camp = camp;
    for (const int power : powers) {
        team->heroes.push_back(std::make_shared<CampWarHeroData>());
        team->heroes.back()->power = power;
    }
    return team;
}

class CampWarTest : public RulesTest {
protected:
    void SetUp() override {
        RulesTest::SetUp();
        map = std::make_unique<CampWarMap>(Settings());
    }
    static const SCampWarSettings& Settings() { return CampWarSystem_Shared()->GetSettings(); }
    CampWarCityData& City(int id) { return *map->GetCityData(id); }
    // The first Tick lets a fight begin, and the second, fightTime seconds later, settles it. The
    // clock counts in milliseconds, hence the factor 1000.
    void Clash(CampWarCityData& city) {
        city.Tick(clock.Seconds());
        clock.Pass(Settings().fightTime * 1000);
        city.Tick(clock.Seconds());
    }

    std::unique_ptr<CampWarMap> map;
};

TEST_F(CampWarTest, HitPointsAreSharedOutFromTheLastHero) {
    const Team team = MakeTeam(1, {100, 100, 100});
    // SetTotleHp drops a fallen hero from the team, so this copy of the pointers is needed to look
    // at that hero afterwards.
    const std::vector<CampWarUserData::Hero> heroes = team->heroes;
    heroes[0]->star = 2;
    heroes[0]->color = 3;
    heroes[0]->level = 10;
    // The 150 points fill the last hero with 100 and the middle one with 50, which leaves nothing
    // for the first. Its cure takes 10 * 5 for the level, 2 * 2 * 30 for the stars and 2 * 40 for
    // colour 3, together 250 seconds.
    team->SetTotleHp(150, {5, 30, 40});
    EXPECT_EQ(heroes[0]->state, kCampHeroWounded);
    EXPECT_EQ(heroes[0]->cureUntil, clock.Seconds() + 10 * 5 + 2 * 2 * 30 + 2 * 40);
    EXPECT_FLOAT_EQ(heroes[1]->hpRate, 0.5f);
    EXPECT_FLOAT_EQ(heroes[2]->hpRate, 1);
    EXPECT_EQ(team->heroes.size(), 2u);
    EXPECT_EQ(team->GetTotleHp(), 150);

    heroes[1]->power = 1000;
    // 1000 * 0.0004 is 0.4, yet a hero still in the team counts for at least 1.
    heroes[1]->hpRate = 0.0004f;
    EXPECT_EQ(team->GetTotleHp(), 1 + 100);
    team->UpPower(20);
    EXPECT_EQ(heroes[1]->power, 1200);
    team->SetHeroState(kCampHeroIdle);
    EXPECT_EQ(heroes[0]->state, kCampHeroWounded);  // until the hero's cure is over
}

TEST_F(CampWarTest, ACityFallsWhenItsLastDefenderDoes) {
    CampWarCityData& city = City(kNeutral);
    city.CreateNpcArmy(1);
    const int army = city.defenders.teams.front()->GetTotleHp();
    // With 100 points more than the army, this team wins and keeps exactly 100.
    const Team victor = MakeTeam(1, {army + 100}, 1);
    const Team third = MakeTeam(2, {50}, 2);
    const Team second = MakeTeam(1, {70}, 3);
    for (const Team& team : {victor, third, second}) city.AddFightTeam(team);
    EXPECT_EQ(city.attackers.heroCount, 3);

    city.Tick(clock.Seconds());
    EXPECT_EQ(city.state, kCityFight);
    Clash(city);
    EXPECT_EQ(city.state, kCitySafe);
    EXPECT_EQ(city.camp, 1);
    EXPECT_EQ(city.defenders.teams, (std::vector<Team>{victor, second}));  // and the third has returned home
    EXPECT_TRUE(city.attackers.teams.empty());
    EXPECT_EQ(victor->GetTotleHp(), 100);
    EXPECT_NE(victor->serial, second->serial);
    EXPECT_EQ(victor->heroes.front()->state, kCampHeroDefending);

    // The fallen city stays closed for safeTime, and only a Tick after that brings it back to
    // peace.
    clock.Pass(Settings().safeTime * 1000);
    city.Tick(clock.Seconds());
    EXPECT_EQ(city.state, kCityPeace);
    city.RemoveFightTeam(1);
    city.RemoveFightTeam(3);
    // No Tick follows: against an empty city the team takes it within AddFightTeam itself.
    city.AddFightTeam(third);  // nobody is left to stop the attacker
    EXPECT_EQ(city.camp, 2);
}

TEST_F(CampWarTest, ATieIsTheDefendersWhoseEmptyTeamStays) {
    CampWarCityData& city = City(kOwn);
    const Team defender = MakeTeam(1, {1000});
    city.AddFightTeam(defender);
    EXPECT_EQ(defender->GetTotleHp(), 1200);  // it is at home
    // The home bonus lifts 1000 to 1200, the same as the attacker, so both sides end at zero. The
    // city then goes straight to peace, without the safe period that follows a conquest.
    city.AddFightTeam(MakeTeam(2, {1200}));
    Clash(city);
    EXPECT_EQ(city.state, kCityPeace);
    EXPECT_TRUE(city.attackers.teams.empty());
    EXPECT_EQ(city.defenders.teams, std::vector<Team>{defender});
    EXPECT_TRUE(defender->heroes.empty());
}

TEST_F(CampWarTest, ACapitalIsPlunderedAndStaysItsCamps) {
    CampWarCityData& city = City(kCapital);
    // No defenders were placed, so this team gets through at once. The capital keeps its camp,
    // gets its full system army and becomes safe, while the attackers are gone.
    city.AddFightTeam(MakeTeam(2, {100}));
    EXPECT_EQ(city.camp, 1);
    EXPECT_TRUE(city.attackers.teams.empty());
    EXPECT_EQ(city.GetSysArmyNum(), city.GetInfo().armyNum);
    EXPECT_EQ(city.state, kCitySafe);
}

TEST_F(CampWarTest, AWoundedArmyIsStoredAndComesBackAsItWas) {
    CampWarCityData& city = City(kNeutral);
    city.CreateNpcArmy(3);
    CampWarFightData& first = *city.defenders.teams.front();
    // Halving the first team's points makes its state differ from a fresh army, so a reader that
    // merely rebuilt the teams would fail the comparison.
    first.SetTotleHp(first.GetTotleHp() / 2, Settings().cureRates);
    const std::string stored = Written(FORM(city.SerializeSysArmy));

    CampWarCityData& other = City(kNeutral + 1);  // with an army of the same kind
    EXPECT_TRUE(Reads(stored, FORM(other.SerializeSysArmy)));
    // The loop below indexes the teams, so a wrong count has to end the test here.
    ASSERT_EQ(other.GetSysArmyNum(), 3);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(other.defenders.teams[i]->GetTotleHp(), city.defenders.teams[i]->GetTotleHp()) << i;
        EXPECT_EQ(other.defenders.teams[i]->heroes.size(), city.defenders.teams[i]->heroes.size()) << i;
    }
    city.RemoveNpcArmy(2);
    EXPECT_EQ(city.GetSysArmyNum(), 1);
}

TEST_F(CampWarTest, TeamsMarchThroughTheirOwnCitiesInPeace) {
    std::vector<int> way;
    EXPECT_TRUE(map->GetWay(kCapital, kOwn, 1, way));
    // The way names the start and the cities passed through, but not the target.
    EXPECT_EQ(way, std::vector<int>{kCapital});
    EXPECT_TRUE(map->GetWay(kCapital, kNeutral, 1, way));
    EXPECT_EQ(way, (std::vector<int>{kCapital, kOwn}));
    // A foreign city may be the target of a march but not a step on it.
    EXPECT_FALSE(map->GetWay(kCapital, 6, 1, way));  // behind the neutral one
    EXPECT_FALSE(map->GetWay(kCapital, kNeutral, 2, way));
    EXPECT_FALSE(map->GetWay(kCapital, 99, 1, way));
    // A failed search also clears what an earlier successful one had put in.
    EXPECT_TRUE(way.empty());
    // A city under attack blocks teams passing through, though it can still be reached as a
    // target.
    City(kOwn).state = kCityFight;
    EXPECT_FALSE(map->GetWay(kCapital, kNeutral, 1, way));
    EXPECT_TRUE(map->GetWay(kCapital, kOwn, 1, way));
}

TEST_F(CampWarTest, AnEventIsToldInTheReadersOwnWords) {
    // The bar separates the fields of a packed event, so the bar and the semicolon inside the name
    // become spaces. Without that, the name would be split into several fields.
    const std::string event = PackCampEvent("CAMP_EVENT_CITY_DECREE", "2;Le|ona", 1, kCampSabotage, kNeutral);
    EXPECT_EQ(event, "CAMP_EVENT_CITY_DECREE|2 Le ona|1|2|10");
    EXPECT_EQ(TellCampEvent(event), "2 Le ona of Lionhold proclaims Sabotage in Alder Ford.");
    EXPECT_EQ(TellCampEvent(PackCampEvent("CAMP_EVENT_CROWN", "Leona", 2, 0, 0)),
              "Leona of Stagmoor has been crowned.");
    // Texts that are no packed events come back unchanged, even the last one, which has five parts
    // between bars just like an event.
    for (const std::string plain : {"", "The war has begun.", "1;255;0;0;The war|has|begun|at|last"}) {
        EXPECT_EQ(TellCampEvent(plain), plain);
    }
}

TEST_F(CampWarTest, ACityEarnsByTheSecondAndACampSharesItOut) {
    CampWarCityData& city = City(kCapital);
    city.lastIncomeTime = clock.Seconds() - 12 * 3600;
    // rewardNum is earned per day, so twelve hours give half. The call also moves lastIncomeTime
    // on, which is why the next one yields nothing.
    EXPECT_EQ(city.DealIncome(clock.Seconds()), city.GetInfo().rewardNum / 2);
    EXPECT_EQ(city.DealIncome(clock.Seconds()), 0);
    EXPECT_EQ(city.GetIncome(clock.Seconds() - 1), 0);  // a clock may be behind

    EXPECT_EQ(GetCampShare(100, 1, 3), 33u);
    // 100 / 1000 would round down to 0, but whoever has a part gets at least 1. An empty pot or no
    // part still gives 0.
    EXPECT_EQ(GetCampShare(100, 1, 1000), 1u);
    EXPECT_EQ(GetCampShare(0, 1, 3), 0u);
    EXPECT_EQ(GetCampShare(100, 0, 3), 0u);
}

}  // namespace
