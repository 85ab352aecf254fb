/*
 * Plays the camp war as one player, Leona, and checks the result in the realm's own objects.
 * Requests change the war and Pass lets time go by for it, so clashes, locks and cures come due
 * without the rest of the servers moving. Some tests set up a city or a purse by hand to reach a
 * state that would take long to play for. The last test lets the war run for seven days and checks
 * its teams, heroes and income against a count of its own.
 */
#include "localserver/game/camp_war.h"

#include "common/data/camp_war_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "localserver/people/stand_ins.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

using namespace c2s_camp_war;

// The numbers are slots in the player's hero container, not hero ids.
constexpr LineUp kTeam = {0, 1, 2, 3, 4};
constexpr LineUp kWeakling = {0, kNoHero, kNoHero, kNoHero, kNoHero};
constexpr int32_t kVillage = 4;     // of camp 1
constexpr int32_t kAlderFord = 10;  // without an owner, beside that village
constexpr int32_t kOldCity = 13;    // without an owner, with the strongest army
// Stands where kCallBackTeam expects a choice of team, and recalls all that the player has in the
// city.
constexpr int32_t kAll = 0;
constexpr uint32_t kDay = 24 * 3600;

// Leona has joined camp 1 on the veterans' server.
class CampWarServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        ASSERT_TRUE(servers.AddRole("annika", kVeteransServer, "Leona"));
        // The visit is kept in the fixture, so Leona stays in the game until the test ends or
        // starts the servers anew.
        m_visit = Enter("annika", kVeteransServer);
        Ask(kOpen);
        Ask(kJoin, uint8_t{1});
    }

    // These helpers look everything up in the realm that is running now. A reference taken from
    // them before Start() must not be used after it.
    static Realm& TheRealm() { return Probe::running->GetRealm(); }
    static Player& Leona() { return Find("Leona"); }
    static CGameUser& User() { return *Leona().user; }
    static CampWars& Wars() { return TheRealm().features.Get<CampWars>(); }
    static AreaWar& War() { return Wars().WarOf(*FindArea(kVeteransServer)); }
    static CampWarCityData& City(int32_t id) { return *War().map.GetCityData(id); }
    // Goes through Leona's player, so she has to be in the game. While she is away, a test must
    // use CampWars::Find with her role id instead.
    static WarMember& Self() { return Wars().MemberOf(Leona()); }
    static int Teams(int32_t cityId) { return City(cityId).GetUserTeamNum(Leona().roleId); }

    template <class Id, class... Fields>
    static void Ask(Id id, const Fields&... fields) {
        // Speaks for Leona, where the other tests' Ask speaks for Annika.
        AskAs("Leona", id, fields...);
    }
    static void Send(int32_t cityId, const LineUp& heroes) {
        SCampWarTeam team;
        team.cityId = cityId;
        // The side follows from the owner at this moment: a team of camp 1 defends kVillage, but
        // attacks kAlderFord until that city has fallen to it.
        team.side = City(cityId).camp == User().campWar.camp ? SCampWarTeam::kToDefend : SCampWarTeam::kToAttack;
        team.heroes = heroes;
        Ask(kOpenCity, cityId);
        Ask(kSendTeam, team);
    }
    // Only the war continues, so that a long time passes quickly.
    void Pass(uint32_t seconds) {
        // Time goes by in steps of one second, so whatever comes due on the way happens in its
        // order and not all at once at the end.
        for (; seconds > 0; --seconds) {
            clock.Pass(1000);
            static_cast<Feature&>(Wars()).Tick(1000);
        }
    }
    void Return() { m_visit = Enter("annika", kVeteransServer); }

private:
    Visit m_visit;
};

TEST_F(CampWarServerTest, ATeamTakesACityAndComesHome) {
    const int merit = User().campWar.feats;
    // A siege would keep camp 1 from sending teams to its own city. The city has no owner yet, so
    // the attack is allowed, and the conquest has to lift the lock.
    City(kAlderFord).lockedForOwnUntil = clock.Seconds() + kDay;  // besieged
    Send(kAlderFord, kTeam);
    EXPECT_EQ(Teams(kAlderFord), 1);
    Send(kAlderFord, kTeam);  // they are busy
    EXPECT_EQ(Self().record->teams.size(), 1u);
    Pass(60);
    EXPECT_EQ(City(kAlderFord).camp, 1);
    EXPECT_EQ(City(kAlderFord).GetLockEnd(1), 0u);
    // Leona of camp 1 took city 10, which is kAlderFord, from owner 0, which is nobody.
    EXPECT_EQ(War().things.front().text, "CAMP_EVENT_CONQUEST|Leona|1|0|10");
    EXPECT_GT(User().campWar.feats, merit);
    // Each army of the city's garrison is counted as one fight.
    EXPECT_EQ(Self().record->fightCount, City(kAlderFord).GetInfo().armyNum);
    Ask(kCallBackTeam, kAlderFord, kAll);
    EXPECT_TRUE(Self().record->teams.empty());
    EXPECT_EQ(Teams(kAlderFord), 0);
    for (const auto& hero : Self().record->heroes) {
        // A hero who is home again is either wounded, with the end of the cure still ahead, or
        // idle. Any other state would mean that the recall left the hero on duty.
        EXPECT_EQ(hero->state, hero->cureUntil > clock.Seconds() ? kCampHeroWounded : kCampHeroIdle);
    }
}

TEST_F(CampWarServerTest, ACityPaysItsOwnerUntilItFalls) {
    CampWarCityData& city = City(kAlderFord);
    city.camp = 2;
    // Half a day of income is outstanding, 43,200 seconds, so the fall of the city has something
    // to pay out to camp 2.
    city.lastIncomeTime = clock.Seconds() - kDay / 2;
    const auto today = [&city](uint8_t camp) { return War().CampOf(camp).today.Of(city.GetInfo().rewardType); };
    const uint32_t loser = today(2);
    const uint32_t winner = today(1);
    Send(kAlderFord, kTeam);
    Pass(60);
    ASSERT_EQ(city.camp, 1);
    EXPECT_GT(today(2) - loser, today(1) - winner);  // who loses a share of it to the plunderers
}

TEST_F(CampWarServerTest, ATeamIsSentOnlyWhereItMayGo) {
    const auto isSent = [](int32_t cityId, const LineUp& heroes = kTeam) {
        // Each call recalls the team again, so the heroes are free for the next case and a refusal
        // can't come from their being busy.
        Send(cityId, heroes);
        const bool sent = Teams(cityId) == 1;
        Ask(kCallBackTeam, cityId, kAll);
        return sent;
    };
    EXPECT_FALSE(isSent(kOldCity));  // too far
    EXPECT_FALSE(isSent(kVillage, kEmptyLineUp));
    // A hero can't stand in two places of a line-up, and slot 200 in the next case holds nobody.
    EXPECT_FALSE(isSent(kVillage, {0, 0, kNoHero, kNoHero, kNoHero}));
    EXPECT_FALSE(isSent(kVillage, {0, 1, 2, 3, 200}));
    EXPECT_TRUE(isSent(kVillage));
    City(kVillage).lockedForOwnUntil = clock.Seconds() + 1;
    EXPECT_FALSE(isSent(kVillage));
    City(kAlderFord).lockedForOthersUntil = clock.Seconds() + 1;
    EXPECT_FALSE(isSent(kAlderFord));
    // A lock ends in the very second it names: set to now plus one, it no longer holds after one
    // second. The lock on kAlderFord has then run out too, so the refusal below comes from its
    // safe state alone.
    Pass(1);
    EXPECT_TRUE(isSent(kVillage));
    City(kAlderFord).state = kCitySafe;
    EXPECT_FALSE(isSent(kAlderFord));
}

TEST_F(CampWarServerTest, AFightGoesOnWhileItsPlayerIsAwayAndTheServersStop) {
    Send(kAlderFord, kTeam);
    Pass(10);  // one clash
    ASSERT_EQ(City(kAlderFord).state, kCityFight);
    const int merit = User().campWar.feats;
    // The city's teams and the member's heroes are written out as bytes, so the comparison after
    // the restart covers each field that is stored.
    const auto told = [](WarMember& member) {
        return Written(FORM(City(kAlderFord).SerializeTeam)) + Written(FORM(member.record->SerializeHero));
    };
    const std::string before = told(Self());
    const uint64_t roleId = Leona().roleId;

    ASSERT_TRUE(Start());
    // Leona has not returned yet, so her record is found by area and role id.
    WarMember& absent = *Wars().Find(*FindArea(kVeteransServer), roleId);
    EXPECT_EQ(told(absent), before);
    Pass(20);
    EXPECT_EQ(City(kAlderFord).camp, 1);
    // Merit earned while a player is away is set aside in the record. It is paid out on the return
    // and then cleared, so it can't be paid twice.
    const int earned = absent.unpaidMerit;
    EXPECT_GT(earned, 0);

    Return();
    EXPECT_EQ(User().campWar.feats, merit + earned);
    EXPECT_EQ(User().campWar.camp, 1);
    EXPECT_EQ(Self().unpaidMerit, 0);
    EXPECT_EQ(Teams(kAlderFord), 1);
    // The member's record and the city each list the team, and after loading both must still show
    // the same heroes. The attackers have become the defenders by now, as the city is theirs.
    EXPECT_EQ(Self().record->teams.front()->heroes.size(), City(kAlderFord).defenders.teams.front()->heroes.size());
}

TEST_F(CampWarServerTest, EachAreaRanksItsOwnWhateverTheirIds) {
    const Area& fen = *FindArea(2);
    const Area& moor = *FindArea(8);
    // Makes sure that both areas have their war before the ranks are counted.
    for (const Area* area : {&fen, &moor}) Wars().WarOf(*area);
    const size_t here = Wars().Rank(fen, 1).size();
    const size_t there = Wars().Rank(moor, 1).size();
    // All bits of the account number are set and server 2 stands in the lowest bits. If such an id
    // spilled over into the area's part of a key, Tom would turn up in the ranks of another area.
    const uint64_t widest = ((uint64_t{1} << Accounts::kIdBits) - 1) << kServerIdBits | 2;
    Wars().Enlist(fen, widest, "Tom").camp = 1;
    EXPECT_EQ(Wars().Rank(fen, 1).size(), here + 1);
    EXPECT_EQ(Wars().Rank(moor, 1).size(), there);
}

TEST_F(CampWarServerTest, ARecordUnderItsFormerKeyIsFoundAgain) {
    constexpr char kShelf[] = "camp_war.members";
    const uint64_t roleId = Leona().roleId;
    const std::string before = Written(FORM(Self().Serialize));
    // The servers have to let go of the database before the test opens it. The block below closes
    // it again before they start.
    servers.Stop();
    {
        Database database;
        ASSERT_EQ(database.Open(folder.Path("realm.db")), std::nullopt);
        // The loop walks over a copy of the shelf, because erasing from what it walks over would
        // upset it.
        for (const auto& [key, bytes] : Database::Shelf(database.All(kShelf))) database.Erase(kShelf, key);
        WarMember leona;
        ASSERT_TRUE(Reads(before, FORM(leona.Serialize)));
        // The former key has the server's number above bit 48 and the role id below it.
        database.Write(kShelf, uint64_t{kVeteransServer} << 48 | roleId, leona);
        WarMember ofNoArea;
        // Key 5 has nothing above bit 48 and so belongs to no area. Such a record must not keep
        // the servers from starting.
        database.Write(kShelf, 5, ofNoArea);
        ASSERT_EQ(database.Commit(), std::nullopt);
    }
    ASSERT_TRUE(Start());
    WarMember* found = Wars().Find(*FindArea(kVeteransServer), roleId);
    ASSERT_TRUE(found);
    EXPECT_EQ(Written(FORM(found->Serialize)), before);
}

TEST_F(CampWarServerTest, TheWoundedAreCuredForGoldDiamondsAndSalve) {
    User().data.money = 1'000'000;
    Ask(kOpenCure);
    std::vector<int32_t> heroes;
    for (const int32_t slot : kTeam) {
        CampWarHeroData& hero = *Self().record->Enlist(*User().GetHeroes().GetHero(slot));
        hero.state = kCampHeroWounded;
        // All five are wounded for the same 100 seconds, and the clock stands still until Pass, so
        // the prices below can be told exactly.
        hero.cureUntil = clock.Seconds() + 100;
        heroes.push_back(static_cast<int32_t>(hero.heroId));
    }
    const auto wounded = [] {
        std::vector<CampWarUserData::Hero> list;
        Self().record->GetNeedCureHero(list);
        return list.size();
    };
    const SCampWarSettings& settings = CampWarSystem_Shared()->GetSettings();
    // The same hero twice and an unknown one: only one cure is paid, at 100 seconds times the
    // price in gold, which leaves four wounded.
    Ask(kCure, SCampCure{kCureForGold, {heroes[0], heroes[0], 99999}});
    EXPECT_EQ(User().data.money, 1'000'000 - 100 * settings.cureGold);
    EXPECT_EQ(wounded(), 4u);

    const int diamonds = User().data.diamonds;
    // The first hero is well already, so only the second costs diamonds.
    Ask(kCure, SCampCure{kCureForDiamonds, {heroes[0], heroes[1]}});
    EXPECT_EQ(User().data.diamonds, diamonds - settings.cureDiamonds);
    EXPECT_EQ(wounded(), 3u);

    // Without the salve the request changes nothing. Once one is given, it cures one hero and is
    // used up.
    Ask(kCure, SCampCure{kCureForItems, {heroes[2]}});
    EXPECT_EQ(wounded(), 3u);
    ASSERT_TRUE(servers.Give("Leona", Gift::kItem, 1, static_cast<uint32_t>(settings.cureItem)));
    Ask(kCure, SCampCure{kCureForItems, {heroes[2]}});
    EXPECT_EQ(wounded(), 2u);
    EXPECT_EQ(User().GetBags().GetItemCount(settings.cureItem), 0);
    // The last two get well by themselves when their time is over.
    Pass(100);
    EXPECT_EQ(wounded(), 0u);
}

TEST_F(CampWarServerTest, DonationsLeadToTheCrownAndItsSkills) {
    constexpr int32_t kForDiamonds = 2;
    User().data.diamonds = 100'000;
    User().data.money = 1'000'000;
    // Nine are asked for, but only as many as a day allows are counted.
    for (int i = 0; i < 9; ++i) Ask(kDonate, int32_t{0});
    EXPECT_EQ(Self().record->donations, CampWarSystem_Shared()->GetSettings().donationsPerDay);
    Ask(kUseSkill, int32_t{kCampCallToArms}, int32_t{0});
    EXPECT_EQ(War().CampOf(1).skillEndTime, 0u);  // the player isn't its Sovereign
    // Donations for diamonds go on after the daily ones are used up, and eleven of them make Leona
    // head of the camp. Whoever ranks second gets the post just below.
    for (int i = 0; i < 11; ++i) Ask(kDonate, kForDiamonds);
    EXPECT_EQ(Self().record->post, kCampPostHead);
    EXPECT_EQ(Wars().Rank(Leona().area, 1)[1]->record->post, kCampPostHead - 1);

    // The camp's stores are filled by hand, so that none of the skills below fails for want of
    // resources.
    War().CampOf(1).resources = 100'000;
    // Sending a team later updates this same hero, so the reference shows the power before and
    // after the call to arms.
    const CampWarHeroData& hero = *Self().record->Enlist(*User().GetHeroes().GetHero(0));
    const int power = hero.power;
    Ask(kUseSkill, int32_t{kCampCallToArms}, int32_t{0});
    EXPECT_GT(War().CampOf(1).skillEndTime, clock.Seconds());
    Send(kAlderFord, kWeakling);
    EXPECT_GT(hero.power, power);

    const auto army = [](int32_t cityId) { return City(cityId).GetSysArmyNum(); };
    const int guards = army(kVillage);
    Ask(kUseSkill, int32_t{kCampReinforcements}, kVillage);
    EXPECT_EQ(army(kVillage), guards + 5);
    Ask(kUseSkill, int32_t{kCampReinforcements}, kVillage);  // it cools down
    EXPECT_EQ(army(kVillage), guards + 5);
    const int strangers = army(kOldCity);
    // Sabotage of an own city is refused and must not start the cooldown, or the next request
    // would fail as well.
    Ask(kUseSkill, int32_t{kCampSabotage}, kVillage);  // the player's own
    Ask(kUseSkill, int32_t{kCampSabotage}, kOldCity);
    EXPECT_EQ(army(kOldCity), strangers - 1);
    Ask(kUseSkill, int32_t{kCampTruce}, kVillage);
    EXPECT_GT(City(kVillage).lockedForOthersUntil, clock.Seconds());
    Ask(kUseSkill, int32_t{kCampSiege}, kOldCity);
    EXPECT_GT(City(kOldCity).lockedForOwnUntil, clock.Seconds());
}

TEST_F(CampWarServerTest, TheCourtFeastsAndWorshipsOnceADay) {
    User().data.diamonds = 10'000;
    User().data.money = 1'000'000;
    Ask(kOpenCourt);  // its head is made up, and opens the banquet
    const int merit = User().campWar.feats;
    Ask(kWorship);
    Ask(kWorship);
    EXPECT_EQ(User().campWar.feats, merit + CampWarSystem_Shared()->GetSettings().worshipReward);
    const int money = User().data.money;
    // Fills the stamina to its limit and keeps the old value, which is put back after the refused
    // meal.
    const int stamina = std::exchange(User().stamina.points, static_cast<int16_t>(GetMaxBp()));
    Ask(kEat, int32_t{0});  // which would be wasted on a player with full stamina
    EXPECT_EQ(User().data.money, money);
    User().stamina.points = static_cast<int16_t>(stamina);
    // Meals 0 and 1 count as one serving a day: after the first, the other two requests add no
    // stamina. Meal 3, asked for below, is counted apart from them and gives power for a time
    // instead.
    for (const int32_t meal : {0, 1, 0}) Ask(kEat, meal);
    EXPECT_EQ(User().stamina.points, stamina + CampWarSystem_Shared()->GetSettings().mealRewards[0]);
    Ask(kEat, int32_t{3});
    EXPECT_EQ(Self().mealPower, CampWarSystem_Shared()->GetSettings().mealRewards[3]);
    EXPECT_GT(Self().mealPowerEnd, clock.Seconds());
    Pass(3600);
    // The record of meals eaten is cleared, so only the end of the banquet can be the reason for
    // the refusal below.
    Self().record->banquetDays = {};
    const int diamonds = User().data.diamonds;
    Ask(kEat, int32_t{1});  // it is over
    EXPECT_EQ(User().data.diamonds, diamonds);
}

TEST_F(CampWarServerTest, ADaysIncomeIsSharedOutOnTheNextAndLostByTreason) {
    User().data.diamonds = 10'000;
    Wars().Contribute(Leona().area, Self(), 10'000);
    clock.Pass(kDay * 1000);
    Tick();
    Return();
    EXPECT_GT(War().CampOf(1).yesterday.gold, 0u);
    const int gold = User().data.money;
    const CampWarCampData& camp = War().CampOf(1);
    // Leona's part is worked out from yesterday's gold, her 10,000 and what the whole camp
    // contributed. The second request must not pay it again.
    const uint32_t share = GetCampShare(camp.yesterday.gold, 10'000, camp.contributionYesterday);
    Ask(kTakeReward);
    Ask(kTakeReward);
    EXPECT_EQ(User().data.money, gold + static_cast<int>(share));

    Send(kVillage, kTeam);
    // Leaving the camp calls its teams home and gives up the contribution that the next share
    // would be based on.
    Ask(kLeaveCamp);
    EXPECT_EQ(User().campWar.camp, 0);
    EXPECT_EQ(Teams(kVillage), 0);
    EXPECT_EQ(Self().record->contributionYesterday, 0u);
    // Camp 0 leaves the choice to the server, which must put her into a real one.
    Ask(kJoin, uint8_t{0});
    EXPECT_NE(User().campWar.camp, 0);
}

// Seven days of clashes between stand-ins and one real player, who randomly sends, recalls and heals teams. The servers
// restart each day.
class CampWarWeekTest : public CampWarServerTest {
protected:
    void Play() {
        const int32_t cityId = RandomNumber(1, static_cast<int>(War().map.Cities().size()));
        User().data.money = 1'000'000'000;
        // Half of the turns send a team, since 2 and 3 both end in the default case. Gold is
        // refilled beforehand, so a cure never fails for its price.
        switch (RandomNumber(0, 3)) {
            case 0: {
                SCampCure cure{kCureForGold, {}};
                for (const auto& hero : Self().record->heroes)
                    cure.heroes.push_back(static_cast<int32_t>(hero->heroId));
                return Ask(kCure, cure);
            }
            case 1:
                return Ask(kCallBackTeam, cityId, kAll);
            default:
                // Two neighbouring slots are taken without asking whether those heroes are free,
                // so refused requests are part of the test.
                const int32_t first = RandomNumber(0, 8);
                return Send(cityId, {first, first + 1, kNoHero, kNoHero, kNoHero});
        }
    }

    // No team or hero is lost or doubled, and no city waits for something that will not come.
    void ExpectSound() {
        const SCampWarSettings& settings = CampWarSystem_Shared()->GetSettings();
        const uint32_t now = clock.Seconds();
        // Counts how often each player's team stands in a city. The members' own lists are then
        // checked off against it, and what is left over at the end is a team that no member knows
        // of.
        std::map<const CampWarFightData*, int> placed;
        for (const auto& city : War().map.Cities()) {
            SCOPED_TRACE(city->GetInfo().name);
            for (const CampWarCityRecord::Side* side : {&city->defenders, &city->attackers}) {
                int heroes = 0;
                std::set<int32_t> serials;
                for (const CampWarCityData::Team& team : side->teams) {
                    heroes += static_cast<int>(team->heroes.size());
                    EXPECT_TRUE(serials.insert(team->serial).second);
                    EXPECT_EQ(team->camp == city->camp, side == &city->defenders);
                    EXPECT_EQ(team->cityId, city->GetId());
                    // Teams without an owner belong to no member's record, so they are left out of
                    // the count.
                    if (team->ownerId) ++placed[team.get()];
                }
                EXPECT_EQ(side->heroCount, heroes);
                EXPECT_EQ(side->teamCount, static_cast<int>(side->teams.size()));
            }
            EXPECT_EQ(city->state == kCityFight, !city->attackers.teams.empty());
            // The subtraction is unsigned: a time that has already passed wraps round to a huge
            // number and fails as well. One comparison thus checks that the next fight is neither
            // overdue nor too far off.
            if (city->state == kCityFight) EXPECT_LE(city->nextFightTime - now, settings.fightTime);
            if (city->state == kCitySafe) EXPECT_LE(city->safeUntil - now, settings.safeTime);
        }
        for (uint8_t camp = 0; camp <= kCamps; ++camp) {
            for (const WarMember* member : Wars().Rank(Leona().area, camp)) {
                SCOPED_TRACE(member->record->name);
                std::set<const CampWarHeroData*> sent;
                for (const CampWarCityData::Team& team : member->record->teams) {
                    // A team missing from the cities gets a count of 0 here and fails. It is
                    // erased either way, so that it isn't told a second time below.
                    EXPECT_EQ(placed[team.get()], 1);
                    placed.erase(team.get());
                    for (const auto& hero : team->heroes) EXPECT_TRUE(sent.insert(hero.get()).second);
                }
                for (const auto& hero : member->record->heroes) {
                    const bool isAway = hero->state == kCampHeroDefending || hero->state == kCampHeroAttacking;
                    // A hero's state must say away exactly when one of the member's teams contains
                    // that hero.
                    EXPECT_EQ(isAway, sent.count(hero.get()) == 1) << hero->heroId;
                }
            }
        }
        EXPECT_TRUE(placed.empty());
    }
};

TEST_F(CampWarWeekTest, LosesAndDoublesNothing) {
    constexpr uint32_t kMinute = 60;
    struct Income {
        double earned = 0;
        double shared = 0;
        int roundings = 0;  // each loses less than one
    };
    std::map<uint8_t, Income> incomes;  // by reward type
    std::map<int, uint8_t> owners;
    const auto beginDay = [this] {
        // A tick of zero milliseconds lets the realm do its daily work without moving the clock.
        // Each city must then have been paid up to this second, or the count below would start
        // from a different moment than the servers'.
        TheRealm().features.Tick(0);
        for (const auto& city : War().map.Cities()) EXPECT_EQ(city->lastIncomeTime, clock.Seconds());
    };
    Pass(kDay / 2);
    beginDay();
    int days = 0;
    // Stops at the first failure, because a broken war would go on failing every minute for the
    // rest of the week.
    for (uint32_t second = 1; days < 7 && !HasFailure(); ++second) {
        Pass(1);
        for (const auto& city : War().map.Cities()) {
            Income& income = incomes[city->GetInfo().rewardType];
            // A day's income is spread evenly over its seconds: a city with a reward of 86,400
            // would earn 1 in each. Cities without an owner earn nothing.
            if (city->camp) income.earned += static_cast<double>(city->GetInfo().rewardNum) / kDay;
            // A change of owner pays out what the city has earned so far, rounded down, so it may
            // lose a fraction. A city seen for the first time with an owner counts as well, which
            // only widens the tolerance.
            if (std::exchange(owners[city->GetId()], city->camp) != city->camp) ++income.roundings;
        }
        if (second % kMinute != 0) continue;
        ExpectSound();
        if (second % (10 * kMinute) == 0) {
            TheRealm().features.Tick(0);  // the others send their teams
            Play();
        }
        if (qo_lib::QoTime::GetSecond24() != 0) continue;  // where summer time begins, a day is shorter
        ++days;
        beginDay();
        for (auto& [type, income] : incomes) {
            // The camps are added up, because plunder moves income from one camp to another but
            // must not change the sum.
            for (uint8_t camp = 1; camp <= kCamps; ++camp) income.shared += War().CampOf(camp).yesterday.Of(type);
            // The payment at the end of the day is rounded once more for each city.
            income.roundings += static_cast<int>(War().map.Cities().size());
        }
        ASSERT_TRUE(Start());
        // The restart has ended Leona's visit, and Play needs her in the game.
        Return();
        Ask(kOpen);
    }
    EXPECT_TRUE(std::any_of(War().things.begin(), War().things.end(), [](const CampWarBigThing& thing) {
        return thing.text.find("|Leona|") == std::string::npos;  // the others have conquered too
    }));
    for (const auto& [type, income] : incomes) {
        EXPECT_LE(income.shared, income.earned + income.roundings * 0.1) << int{type};
        // Rounding down only takes away, so the lower bound allows a whole unit for each rounding.
        // The bound above allows only a tenth, since nothing should be paid that was not earned.
        EXPECT_GE(income.shared, income.earned - income.roundings) << int{type};
    }
}

}  // namespace
}  // namespace localserver
