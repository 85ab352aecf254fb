// One function reads and writes a record, so a round trip cannot show a field in the wrong place. Here each form is
// spelled out as the peer sends it, with numbers that all differ.

#include <functional>
#include <random>

#include "common/model/user/game_day.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/systems/family/family.h"
#include "common/systems/group/group_record.h"
#include "common/systems/mark/mark_record.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/task/user_task.h"
#include "common/systems/tower/user_tower.h"
#include "tests/common/account_test.h"
#include "tests/common/full_account.h"

using qo_lib::QoPacket;

namespace {

using Form = std::function<void(QoPacket&)>;

std::string Times(int count, const std::string& bytes) {
    std::string all;
    while (count-- > 0) all += bytes;
    return all;
}

// Takes fields in the order of their numbers in the form and expects 1, 2, 3 and so on. Fields
// holding 1, 3, 2 fail with "field 2 holds 3", so a swap shows at once. Everything is compared as
// double, which lets flags, integers and rates share one list.
template <class... Fields>
testing::AssertionResult CountUp(Fields... fields) {
    int expected = 0;
    for (const double field : {static_cast<double>(fields)...}) {
        if (field != ++expected) return testing::AssertionFailure() << "field " << expected << " holds " << field;
    }
    return testing::AssertionSuccess();
}

// Every form that a test pins is attacked at the test's end: cut at each place, and with random damage.
class RecordFormsTest : public AccountTest {
protected:
    // The constructor runs before SetUp, so the file is already there when the set-up begins.
    RecordFormsTest() {
        WriteFile("task.csv",
                  "ID,subBattleWinId,petUpId,skillUpId,equipUpId,subBattleWinNum,petUpNum,skillUpNum,"
                  "equipUpNum\n1,1,1,1,1,1,1,1,1\n");
    }

    void TearDown() override {
        // The fixed seed gives the same damage on each run, so a failure can be repeated.
        std::mt19937 random(1);
        for (const auto& [bytes, form, mayEndEarly] : m_pinned) {
            // The length stops one short of the full size, because the whole form is expected to
            // read and is tried at the end.
            for (size_t length = 0; length < bytes.size(); ++length) {
                EXPECT_TRUE(!Reads(bytes.substr(0, length), form) || mayEndEarly) << length << " of " << bytes.size();
            }
            for (int round = 0; round < 200; ++round) {
                std::string damaged = bytes;
                // The damage grows with the rounds: one byte is hit in rounds 0 to 19 and ten in
                // rounds 180 to 199, though two hits may fall on the same place.
                for (int i = 0; i <= round / 20; ++i) damaged[random() % bytes.size()] = static_cast<char>(random());
                if (round % 2) damaged[0] = static_cast<char>(random() % 10);  // where a version stands
                // The result is ignored, since damaged bytes may still happen to form a valid
                // record.
                Reads(damaged, form);
                packet.BeginWrite();
                form(packet);  // whatever came of it must be safe to pass on
            }
            // The undamaged bytes must still read after all this, so nothing the damage left in
            // the record may block a later load.
            EXPECT_TRUE(Reads(bytes, form));
        }
    }

    // The form reads these bytes and writes them again.
    void Pin(const std::string& bytes, const Form& form, bool mayEndEarly = false) {
        // Reading comes first and fills the record, so the write that follows shows what was
        // really kept. The record stays filled afterwards, which is what the CountUp checks in the
        // tests rely on.
        EXPECT_TRUE(Reads(bytes, form));
        EXPECT_EQ(Written(form), bytes);
        // The form runs again in TearDown, after the test body has returned, so it may refer to
        // the user's data or to fixture members but not to objects local to the test. The bytes
        // must not be empty, because TearDown takes a remainder by their size.
        m_pinned.push_back({bytes, form, mayEndEarly});
    }

    // The form of something that is stored as one block of a dictionary.
    template <class Record>
    Form StoredAs(const char* key, Record& record) {
        // Lets Pin treat a stored block like a plain form. Reading wraps the unread rest of the
        // packet into a dictionary under the key and calls Load; writing calls Save and copies the
        // block back out. If Save fails nothing is written, and Pin then sees bytes that do not
        // match.
        return [key, &record](QoPacket& block) {
            qo_lib::QoDict dict;
            if (block.IsReading()) {
                std::string bytes(block.GetUnreadSize(), 0);
                block.ReadData(bytes.data(), static_cast<int>(bytes.size()));
                PutBlock(dict, key, bytes);
                // Empty input is made an error here, whatever Load would say to it, so that the
                // cut at length 0 counts as failed.
                if (bytes.empty() || !record.Load(dict)) block.SetError();
            } else if (record.Save(dict)) {
                block.WriteData(dict.GetMemPacket(key)->GetData(), dict.GetMemPacket(key)->GetDataSize());
            }
        };
    }

    // An npc id and the storage form.
    std::string StoredHero() {
        COwnedNpc hero;
        hero.Reset(HeroSystem_Shared()->CreateNpc(101));
        // Done before writing, so that the bytes already contain whatever this call changes in the
        // hero and can come back unchanged from a round trip.
        hero.Get()->CheckSkills();
        return Written(FORM(hero.SerializeDatabase));
    }

    // These records are members rather than locals because their pinned forms are called again in
    // TearDown.
    GroupUserInfo group;
    CUserTask tasks;
    CampWarUserData campWar;
    STowerEnd towerEnd;
    CampWarFightData team;
    FamilyInfo family;
    FamilyApplyInfo application;

private:
    struct Pinned {
        std::string bytes;
        Form form;
        // Set where cut bytes may still read without an error. The cuts are tried all the same,
        // but their outcome is not judged.
        bool mayEndEarly;
    };
    std::vector<Pinned> m_pinned;
};

TEST_F(RecordFormsTest, Campaign) {
    UserBattle& battle = user->GetBattle();
    // The 3, the thirteen -1 and the 4 fill fifteen line-up places, three line-ups of five, with
    // numbers at the first and the last place. In the packed U16, purchases (5) sit in the high
    // byte and plays (6) start at bit 2. Widths matter as much as values, hence the U8 and U16
    // around the literals.
    const std::string form = Bytes(U8{2}, 1, 2, 3) + Times(13, Bytes(-1)) + Bytes(4) +
                             Bytes(U8{1}, U16{1}, U16{50}, U16{5 << 8 | 6 << 2 | 3}, 7, U8{5}, U8{8}, U8{9}) +
                             Times(4, Bytes(U16{0})) + Bytes(U16{1}, U16{60}, U8{10});
    Pin(form, FORM(battle.Serialize));
    Pin(form, StoredAs("battle", battle));
    // 50 and 60 are keys used for the lookups, so they stand outside the counted numbers.
    const SUserSubBattleInfo& stage = *battle.FindUserSubBattleInfo(50);
    EXPECT_TRUE(CountUp(battle.nextGeneral, battle.nextElite, battle.lineUps[UserBattle::kGeneral][0],
                        battle.lineUps[UserBattle::kExplore][4], stage.purchases, stage.plays, stage.day,
                        stage.dropCounters[0].count, stage.dropCounters[0].threshold, battle.FindUserStarGetInfo(60)));
}

TEST_F(RecordFormsTest, Shops) {
    CShopContainer& shops = user->GetShops();
    const std::string purchases = Bytes(U16{1}, 50, 7, 8);
    Pin(Times(7, Bytes(true, 1, 1, 2, 3, 60, 4, 5, U8{6})) + purchases + Bytes(0, 0, 0, U8{1}), FORM(shops.Serialize));
    const CShop& shop = *shops.GetShop(kFeatShop);
    EXPECT_EQ(shop.entries.at(0).entryId, 60u);
    // Shared by both forms: the network form and the stored one arrange the shops differently but
    // must fill the same fields with the same numbers.
    const auto holdsItsNumbers = [&] {
        const SShopInfo& offer = shop.entries.at(0);
        return CountUp(shop.diamondRefreshes, shop.lastRefreshTime, shop.lastResetTime, offer.itemId, offer.amount,
                       offer.sold, shops.packagesBought[50], shops.packageListVersion);
    };
    EXPECT_TRUE(holdsItsNumbers());

    // The stored form leaves out the entry id 60, and it ends with real numbers for the login
    // offer, which therefore gets a count of its own below.
    Pin(Bytes(U8{5}, U8{7}) + Times(7, Bytes(true, U16{2}, 1, 1, 2, 3, 4, 5, U8{6})) + purchases +
            Bytes(1, 2, 3, U8{4}),
        StoredAs("shop", shops));
    EXPECT_TRUE(holdsItsNumbers());
    const CShopContainer::LoginOffer& login = shops.loginOffer;
    EXPECT_TRUE(CountUp(login.itemId, login.count, login.unitPrice, login.closed));
}

TEST_F(RecordFormsTest, Recharge) {
    CGameUserRecharge& recharge = user->GetRecharge();
    const std::string marks = Block("a") + Block("b");
    // The first block holds one bit for each offer. Its second byte is 4, which is bit 2, and 8 +
    // 2 makes offer 10, the one asked for below.
    const std::string form = Block(Bytes(U8{0}, U8{4}, U16{0}, 0)) + Bytes(U8{3}, 1, 2, 3, 4, 5, U8{6}) + Block("ab") +
                             Bytes(U8{7}, "one", 8, 9, U8{10}, 11) + marks + Bytes("two", 12, U8{13}, 14) + marks;
    Pin(form, FORM(recharge.Serialize));
    // The stored form is the network form with one more byte in front.
    Pin(Bytes(U8{8}) + form, StoredAs("recharge", recharge));
    const SMonthRecharge& card = recharge.GetMonthRecharge();
    // The binding names exactly two entries, so the form has to carry both, "one" and "two".
    const auto& [one, two] = recharge.notes.entries;
    EXPECT_TRUE(recharge.IsRechargeOne(10));
    EXPECT_TRUE(CountUp(card.id, card.lastPayTime, card.serverValue, card.endTime, card.extraDays, card.kind,
                        recharge.notes.state, recharge.notes.value, one.first, one.state, one.second, two.first,
                        two.state, two.second));
}

TEST_F(RecordFormsTest, PondTicketsGroupsAndActivities) {
    CUserPond& pond = user->GetPond();
    Pin(Bytes(U8{0}, U8{1}, U8{2}, U8{3}, U8{4}, U8{5}, 6, U8{1}, 7, U8{8}), FORM(pond.Serialize));
    EXPECT_TRUE(CountUp(pond.shellIndex, pond.resets, pond.lostCount, pond.needLostCount, pond.purchases, pond.dayCount,
                        pond.gotItems.at(0).itemId, pond.gotItems.at(0).count));

    CExplorSD& explore = user->GetExploreSD()[0];
    Pin(Bytes(1) + Times(3, Bytes(U8{2}, U8{3}, 4, 5)), FORM(explore.Serialize, 1));
    // The last of the three equal ticket groups is checked, because it only comes out right if the
    // groups before it took the right number of bytes. Other tests look at the last element of a
    // row for the same reason.
    const CExplorSD::Tickets& held = explore.tickets[2];
    EXPECT_TRUE(CountUp(explore.lockTime, held.free, held.bought, held.purchases, held.maxPurchases));

    Pin(Bytes(U16{1}, U8{2}, 3.0f), FORM(group.Serialize));
    EXPECT_TRUE(CountUp(group.id, group.level, group.luck));

    CUserActivityData& activities = user->GetActivities();
    Pin(Bytes(U8{1}, U8{1}, U64{1}, 2, 3, 4, 5), StoredAs("activity", activities));
    const SActivityReceive& activity = activities.records.at(0);
    EXPECT_TRUE(CountUp(activity.id, activity.claimed, activity.keepUntil, activity.progress, activity.lastClaimDay));
}

TEST_F(RecordFormsTest, AMarkIsStoredWithoutItsLevelValues) {
    MarkUserInfo& mark = user->GetMarks()[0];
    EXPECT_EQ(mark.level, 0);
    mark.Reset(3);
    EXPECT_EQ(mark.level, 1);

    const std::string head = Bytes(U8{1}, I16{2}, U8{3});
    // Three forms of one mark: the full one, the stored one without the level value 7, and the
    // wash form with just the pending flag and the three results.
    Pin(head + Times(3, Bytes(U8{4}, 5, 6, 7, 8)), FORM(mark.Serialize));
    Pin(head + Times(3, Bytes(U8{4}, 5, 6, 8)), FORM(mark.SerializeDB));
    Pin(Bytes(U8{3}, 8, 8, 8), FORM(mark.SerializeWash));
    // The level value 7 comes from the first form and must survive the other two, which do not
    // carry it. The full form therefore has to be pinned first.
    const MarkUserInfo::Entry& last = mark.entries[2];
    EXPECT_TRUE(CountUp(mark.type, mark.level, mark.washPending, last.attributeCode, last.washedValue, last.potential,
                        last.levelValue, last.washResult));
}

TEST_F(RecordFormsTest, Tasks) {
    const auto today = static_cast<I16>(GetNowDay(0));
    // The block has 1024 bytes with one bit for each task, and a first byte of 2 sets bit 1, so
    // task 1 counts as finished. The day is computed because the count of 16 belongs to the
    // current day, which no constant could give.
    const std::string head = Bytes(true) + Block("\2" + std::string(1023, 0)) + Bytes(I16{1}, U16{1}, today, U8{16});
    const std::string lists = Bytes(I16{1}, U8{3}, I16{1}, U8{4}, I16{1}, U8{5}, I16{1}, U8{6});
    Pin(
        head + Bytes(1, 1, 2) + lists + Bytes(7, 8, 9, 10, 11, 12, 13, 14, 15),
        [this](QoPacket& form) { form.IsReading() ? tasks.ReadNetData(form) : tasks.WriteNetData(form, true); }, true);
    const SUserTaskInfo& task = tasks.slots[0];
    EXPECT_TRUE(tasks.IsTaskFinished(1));
    EXPECT_TRUE(CountUp(task.acceptTime, task.metTime, task.subBattleWins.at(0), task.petUps.at(0), task.skillUps.at(0),
                        task.equipUps.at(0), task.diamondsRecharged, task.diamondsSpent, task.lotteries, task.pvpFights,
                        task.towerFloors, task.goldHandUses, task.explorations, task.garrisons, task.lbsFights,
                        tasks.GetLimitTaskCurNum(1)));
}

TEST_F(RecordFormsTest, Tower) {
    CBabelHeroInfo& tower = user->GetBabel();
    Pin(Bytes(1, "name", "picture", U16{2}, 3) + Times(5, StoredHero()), FORM(tower.SerializeEnemy));
    // The hero form continues the count of the enemy form: 1 to 3 come from the enemy, 4 to 6 from
    // here. The check below therefore waits until both are read.
    Pin(Bytes(U8{4}, true) + Times(128, Bytes(5.0f, 6, false)), FORM(tower.SerializeHeroDB));
    const SBabelHeroState& last = tower.heroStates.states.back();
    EXPECT_EQ(tower.enemyName, "name");
    EXPECT_TRUE(
        CountUp(tower.floor, tower.enemyLevel, user->tower.bestFloor, user->tower.resets, last.hpRate, last.fury));

    Pin(Times(5, Bytes(0.5f, 1, false)), FORM(tower.SerializeEnemyInfoDB));
    Pin(Bytes(1, false, 2.0f, 3, false, 4.0f, 5, 9, true, true) + Times(3, Bytes(-1, true)) + Bytes(4.0f, 5, false) +
            Times(4, Bytes(0.0f, 0, true)),
        FORM(towerEnd.Serialize));
    EXPECT_TRUE(CountUp(towerEnd.lineUp[0], towerEnd.heroes[0].hpRate, towerEnd.heroes[0].fury,
                        towerEnd.enemies[0].hpRate, towerEnd.enemies[0].fury));

    Pin(Bytes(1, U8{2}, U8{3}, U16{4}, U64{5}, 0, 6.0f, 7, true), FORM(tower.SerializeGarrison));
    const CBabelHeroInfo::Hire& hire = tower.hire;
    EXPECT_TRUE(
        CountUp(hire.heroId, hire.color, hire.star, hire.level, hire.memberId, hire.state.hpRate, hire.state.fury));
    Pin(Bytes(true) + Block("hero"), FORM(tower.LoadGarrisonHero));
}

TEST_F(RecordFormsTest, CampWar) {
    Pin(Bytes("name", 1, U8{2}, 3, 4, 5, 6, 7, 8, 9, U8{10}, 11, 12, 13, U8{14}, 15, 16), FORM(campWar.Serialize, 5));
    // The three server numbers are spread over the form at 1, 9 and 15, so the count shows that
    // each one reaches its own place.
    EXPECT_TRUE(CountUp(campWar.serverNumbers[0], campWar.serverState, campWar.collectionDay,
                        campWar.contributionYesterday, campWar.contributionToday, campWar.fightCount,
                        campWar.weeklyRewardWeek, campWar.shownCounter, campWar.serverNumbers[1], campWar.post,
                        campWar.worshipDay, campWar.banquetDays[0], campWar.banquetDays[1], campWar.donations,
                        campWar.serverNumbers[2], campWar.serverBalance));

    const std::string heroForm = Bytes(1, 2.0f, 3, 4, U8{5}, I16{6}, U8{7}, U8{8});
    const std::string teamHead = Bytes(U64{11}, "owner", 12, U8{13}, U8{1});
    // The team at the end names its hero by the id 1 alone. That own.heroes leads to the values 1
    // to 8 shows that the id was joined to the hero read at the start.
    Pin(Bytes(I16{1}) + heroForm + Bytes(I16{1}, 9, I16{10}) + teamHead + Bytes(1), FORM(campWar.SerializeHero));
    const CampWarFightData& own = *campWar.teams.at(0);
    const CampWarHeroData& hero = *own.heroes.at(0);
    EXPECT_TRUE(CountUp(hero.heroId, hero.hpRate, hero.power, hero.cureUntil, hero.state, hero.level, hero.star,
                        hero.color, own.serial, own.cityId, own.ownerId, own.head, own.camp));
    // On its own, a team has no hero list to refer to, so the same head is followed by the hero
    // written out in full.
    Pin(teamHead + heroForm, FORM(team.Serialize));
}

TEST_F(RecordFormsTest, FamilyOnTheWire) {
    Pin(Bytes("name", "emblem", U64{1}, U16{2}, U8{3}, "intro", U16{1}, U64{4}, 5, U8{6}, U16{7}, 8, 9, U16{10},
              U64{11}, 12, "deposer", U8{1}) +
            Bytes(U64{1}, "member", "head", U16{2}, U8{3}, U16{4}, U8{5}, 6) +
            Times(6, Bytes(U8{7}, U8{8}, U16{9}, 10, 11, 12, 13, 14, 15)),
        FORM(family.SerializeMembers));
    EXPECT_TRUE(CountUp(family.id, family.applyLevel, family.joinType, family.handOver.memberId, family.handOver.time,
                        family.level, family.maxMembers, family.exp, family.needExp, family.renames,
                        family.deposition.memberId, family.deposition.time));
    const FamilyMemberInfo& member = *family.members.at(0);
    const FamilyGarrisonInfo& place = member.garrison[5];
    EXPECT_TRUE(CountUp(member.id, member.level, member.job, member.contribution, member.vipLevel,
                        member.lastActiveTime, place.star, place.color, place.level, place.heroId, place.heroObjId,
                        place.setTime, place.combat, place.hiredCount, place.price));

    Pin(Bytes(U64{1}, "head", "applicant", U16{2}, true, U8{3}), FORM(application.Serialize));
    // Strings cannot go through CountUp, so the names are compared together as tuples.
    EXPECT_EQ(std::tie(family.name, family.introduction, member.name, application.name),
              std::tuple("name", "intro", "member", "applicant"));
}

TEST_F(RecordFormsTest, FamilyInStorage) {
    // Storage orders a member's fields differently from the network form, so the numbers are laid
    // out anew. Of the six garrison places one holds a hero, and each of the five empty ones takes
    // a single flag.
    Pin(Bytes(U8{4}, U16{1}, U64{1}, "member", "head", U16{2}, U16{3}, U16{4}, U8{5}, U8{6}, 7, U8{6}, true) +
            StoredHero() + Bytes(8, 9) + Times(5, Bytes(false)),
        StoredAs("member", family));
    const FamilyMemberInfo& member = *family.members.at(0);
    EXPECT_TRUE(CountUp(member.id, member.level, member.worshipMoney, member.contribution, member.job, member.vipLevel,
                        member.lastActiveTime, member.garrison[0].setTime, member.garrison[0].hiredCount));

    // Members, applications and kicks of one family are stored under separate keys, so each list
    // is pinned by itself.
    Pin(Bytes(U8{2}, U16{1}, U64{1}, "head", "applicant", U16{2}, true, U8{3}, UINT32_MAX), StoredAs("apply", family));
    EXPECT_EQ(family.applications.at(0).name, "applicant");
    Pin(Bytes(U8{1}, U16{1}, U64{1}, UINT32_MAX), StoredAs("kick", family));
}

TEST_F(RecordFormsTest, Mines) {
    CUserMiningInfo& mining = user->GetMining();
    const std::string head = Bytes(1, U8{2}, U8{3}, U8{4}, 5);
    const std::string own = head + Bytes(6, 7.0, 8, 9.0f, 10, -1, -1, -1, -1);
    // Each of the three mines starts with a flag that tells whether it is there. Filling only the
    // middle one shows that the flags lead to the right place.
    Pin(Bytes(false, true) + own + Bytes(false), FORM(mining.SerializeMining));
    const CGsMiningInfoOne& mine = mining.mines[1];
    EXPECT_TRUE(CountUp(mine.id, mine.kind, mine.levelIndex, mine.state, mine.endTime, mine.lastRewardTime, mine.reward,
                        mine.strength, mine.diamonds, mine.heroSlots[0]));

    const std::string owner = Bytes(U64{3}, "owner", I16{4}, "picture");
    // Five guard places in one block: the first is flagged and holds a hero, the other four are a
    // flag each.
    const std::string guards = Block(Bytes(true) + StoredHero() + Times(4, Bytes(false)));
    Pin(Bytes(U8{2}) + owner + guards + own + Bytes(1, 2, 3, 4, 5), FORM(mining.mines[0].Load));
    // The count runs across the nested parts: 1 and 2 for the plunder, 3 to 5 for the mine and its
    // owner, 6 for the hero states, 7 for the line-up and 8 for the enemies.
    Pin(Bytes(1, 2, true) + head + owner + Bytes(5.0) + guards + Times(128, Bytes(1.0f, 6, false)) +
            Bytes(7, -1, -1, -1, -1) + Times(5, Bytes(1.0f, 8, true)),
        FORM(mining.SerializeSelfPlunder));
    const CSelfPlunderInfo& plunder = mining.plunder;
    EXPECT_EQ(plunder.mine.ownerName, "owner");
    EXPECT_TRUE(CountUp(plunder.targetId, plunder.endTime, plunder.mine.ownerId, plunder.mine.ownerLevel,
                        plunder.mine.reward, mining.heroStates.states[127].fury, mining.lineUp[0],
                        mining.enemyStates[4].fury));
}

TEST_F(RecordFormsTest, PlunderReports) {
    CUserMiningInfo& mining = user->GetMining();
    const std::string entry = Bytes(1, U64{2}, 3, true, "name", I16{4}, I16{5}, 6, I16{7}, "family", U8{8});
    const std::string fight = Bytes(U8{1}, "picture", I16{9}, 10.0f, 11, true, U8{12}, U8{13}, U8{0});
    Pin(Bytes(true) + entry + Times(9, Bytes(false)), FORM(mining.SerializePlunder));
    // The fight has a form separate from its report, and the count below spans both: 1 to 8 come
    // from the entry, 9 to 13 from the fight's attacker.
    Pin(Bytes(true, I16{1}) + fight, FORM(mining.SerializePlunderFight, 1));
    const CPlunderInfo& report = mining.plunders[0];
    const SPlunderHeroInfo& hero = report.fights.at(0).attackers.at(0);
    EXPECT_EQ(report.name, "name");
    EXPECT_TRUE(CountUp(report.id, report.plundererId, report.time, report.headId, report.lostDiamonds,
                        report.lostReward, report.level, report.mineKind, hero.level, hero.state.hpRate,
                        hero.state.fury, hero.star, hero.color));

    // The stored form joins in one piece what the two forms above send separately, using the same
    // entry and fight bytes.
    Pin(Bytes(U8{1}) + entry + Bytes(U8{1}) + fight, FORM(mining.plunders[1].Load));
    Pin(Bytes(true) + fight, FORM(mining.plunder.SerializeFight));
}

}  // namespace
