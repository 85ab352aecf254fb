/*
 * Checks how bonuses kept under a name reach a hero's attributes and leave them again. Some tests
 * set them on one hero directly; others create a CRosterBonus, whose callback computes a bonus
 * from the owner and the hero for a whole roster. The tests then change what the bonus depends on,
 * refresh, copy, save or load, and compare the attribute fields with literal numbers. A
 * CRosterBonus has to exist before the heroes it should reach are recruited or loaded here.
 */
#include "common/model/map/map.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/roster_bonus.h"
#include "common/world/events.h"
#include "qo_lib/dict.h"
#include "qo_lib/lua.h"
#include "tests/common/item_fixture.h"

using qo_lib::QoPacket;

namespace {

enum : uint8_t { kMagicAttack = 4, kMagicDefencePercent = 15 };  // codes that no equipment of the fixture touches

class BonusTest : public ItemRulesTest {
protected:
    static SBonus Formulas(const char* text) {
        SBonus bonus;
        GameExpr()->AnalyseExprList(text, bonus.formulas);
        return bonus;
    }
    static int Added(const CGameNpc* hero) { return hero->data[kAttrMagicA].additions; }
};

// Notes what the first hero carries whenever a roster has been read.
struct Readings : qo_lib::QoObject {
    // Listening starts on construction, so a Readings must exist before the Load whose
    // announcement it should note.
    Readings() { Listen(EVENT_ROSTER_READ, this, &Readings::Note); }
    void Note(CGameUser* user) { added.push_back(user->GetHeroes().GetHero(0)->data[kAttrMagicA].additions); }

    std::vector<int> added;
};

TEST_F(BonusTest, ANameIsCarriedOnceAndTakenBackAsItWasGiven) {
    // The first result feeds the computed share of kAttrMaxHp, so AddStr(3) becomes visible there
    // as 3 * 7 = 21.
    ASSERT_TRUE(GameScript()->RunString("function Calc2ndValue(str) return str * 7, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0 end"));
    CGameNpc& hero = Recruit(kKnight);
    const auto carried = [&hero] {
        return std::vector<int>{Added(&hero), hero.data[kAttrMagicD].rate, hero.data[kAttrMaxHp].computed,
                                hero.traits.phyImmuneRate};
    };
    // The second Set under the same name replaces the first: 99 is gone and 30 stays, not 129.
    hero.Bonuses().Set("mark", {{{kMagicAttack, 99}}, {}});
    hero.Bonuses().Set("mark", {{{kMagicAttack, 30}, {kMagicDefencePercent, 20}}, {}});
    hero.Bonuses().Set("post", Formulas("AddMagicA(HeroLevel*2);AddMagicD(0,5);AddStr(3);AddPhyImmuneRate(8)"));
    // Magic attack is 30 + 2 * level 1 = 32; the magic defence rate is 100 + 20 + 5 = 125.
    const std::vector<int> both = {32, 125, 21, 8};
    EXPECT_EQ(carried(), both);

    // A formula worked out again at level 9 would give 18 instead of 2. The unchanged result shows
    // that the amount given earlier is kept.
    hero.data.level = 9;
    hero.Equipment().Equip(Make(kSword), 0, true, true);
    hero.EnterMap(MapSystem_Shared()->CreateDefaultMap(), 0);
    hero.AddFightTemp(kMagicAttack, 500);
    hero.AddFightTemp();
    hero.LeaveMap();
    hero.ResumeInitState(true);
    EXPECT_EQ(carried(), both);

    hero.Bonuses().Clear("post");
    hero.Bonuses().Clear("post");
    EXPECT_EQ(carried(), (std::vector{30, 120, 0, 0}));
    // An empty bonus under a used name takes the old amounts back.
    hero.Bonuses().Set("mark", {});
    EXPECT_EQ(carried(), (std::vector{0, 100, 0, 0}));
    EXPECT_EQ(hero.data[kAttrPhyA].additions, 15);
}

TEST_F(BonusTest, EveryHeroOfARosterCarriesWhatTheRuleSays) {
    CHeroContainer& roster = user->GetHeroes();
    Recruit(kKnight);
    const CRosterBonus bonus("wealth", [](const CGameUser& owner, const CGameNpc& hero) {
        return hero.GetNpcId() == kLord ? SBonus() : SBonus{{{kMagicAttack, owner.data.money}}, {}};
    });
    user->data.money = 7;
    EXPECT_EQ(Added(&Recruit(kArcher)), 7);
    EXPECT_EQ(Added(&Recruit(kLord)), 0);

    user->data.money = 10;
    // Refreshing twice must still give 10, neither 17 nor 20, since each pass replaces the earlier
    // amount.
    for (int times = 0; times < 2; ++times) roster.RefreshBonuses();
    EXPECT_EQ(Added(roster.GetHero(0)), 10);
    EXPECT_EQ(Added(roster.GetHero(1)), 10);

    CGameNpc* copy = heroes->CreateNpcFromExist(roster.GetHero(0));
    EXPECT_EQ(Added(copy), 10);
    // The copy holds the bonus under its name, so this replaces 10 by 4 instead of adding to it.
    copy->Bonuses().Set("wealth", {{{kMagicAttack, 4}}, {}});
    EXPECT_EQ(Added(copy), 4);

    // A server may describe a hero that already exists here.
    QoPacket form = PacketOf([&](QoPacket& out) { heroes->WriteNpc(*roster.GetHero(0), out); });
    EXPECT_EQ(Added(heroes->CreateNpcFromMemPacket(form)), 10);
}

TEST_F(BonusTest, OneThatReadsAnAttributeDoesNotGrowByBeingRefreshed) {
    // Both formulas read the attribute they raise. If their own earlier amounts were still in it
    // during a refresh, the result would climb every time.
    const CRosterBonus first("a", [](auto&, auto&) { return Formulas("AddMagicA(GetMagicDmg+1)"); });
    const CRosterBonus second("b", [](auto&, auto&) { return Formulas("AddMagicA(GetMagicDmg+1)"); });
    const CGameNpc& hero = Recruit(kKnight);
    const int given = Added(&hero);
    user->GetHeroes().RefreshBonuses();
    EXPECT_EQ(Added(&hero), given);
}

TEST_F(BonusTest, ALoadedRosterIsAnnouncedWithItsBonusesAndADamagedOneIsNot) {
    const CRosterBonus bonus("mark", [](auto&, auto&) { return SBonus{{{kMagicAttack, 6}}, {}}; });
    Recruit(kKnight);
    qo_lib::QoDict record;
    ASSERT_TRUE(user->Save(&record));
    const Readings readings;
    ASSERT_TRUE(World()->CreateUser()->Load(&record));
    // A single entry of 6 means one announcement, made after the bonus was in place.
    EXPECT_EQ(readings.added, std::vector{6});

    struct Objector : qo_lib::QoObject {
        void Object(CGameUser*, qo_lib::QoDict*, bool* failed) { *failed = true; }
    } objector;
    Listen(EV_UserLoad, &objector, &Objector::Object);
    ASSERT_TRUE(user->Save(&record));
    EXPECT_FALSE(World()->CreateUser()->Load(&record));
    EXPECT_EQ(readings.added, std::vector{6});
}

}  // namespace
