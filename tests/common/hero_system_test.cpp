/*
 * Tests equipment, the hero roster and the rules for raising heroes, all on the item fixture with
 * its user, bag and small set of heroes and items. Recruit puts a hero into the user's roster,
 * Give fills the bag, and the checks of the hero system then answer with the first thing that is
 * lacking. Those checks spend nothing, so a test can call them again after supplying one
 * requirement at a time. Storage is tested by writing a roster to a record or packet and reading
 * it back.
 */
#include "common/battle/skill/skill_container.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/world/events.h"
#include "qo_lib/dict.h"
#include "qo_lib/lua.h"
#include "tests/common/item_fixture.h"

using qo_lib::QoPacket;

namespace {

using EquipmentTest = ItemRulesTest;
using HeroRulesTest = ItemRulesTest;
using RosterTest = ItemRulesTest;

// Keeps the roster index of each hero announced, in order of arrival. It must exist before the
// first hero is recruited, since it hears nothing of earlier ones.
struct Arrivals : qo_lib::QoObject {
    Arrivals() { Listen(EVENT_HERO_ADDED, this, &Arrivals::Note); }
    void Note(CGameUser*, CGameNpc*, int index) { indexes.push_back(index); }

    std::vector<int> indexes;
};

TEST_F(EquipmentTest, ASlotTakesOnlyItsItemFromAHeroWhoMayWearIt) {
    CGameNpc& hero = Recruit(kKnight);
    CEquipContainer& equipment = hero.Equipment();
    auto crown = Make(kCrown);
    // A refused Equip leaves the item with the caller, so the same crown can be offered again
    // after std::move. Slot 4 is the right one and is refused here because of the hero's level, as
    // the success at level 5 shows.
    for (const int slot : {-1, 0, 4, 6}) EXPECT_FALSE(equipment.Equip(std::move(crown), slot, true, true)) << slot;
    // This knight is in nobody's roster, and such a hero may not wear even a fitting sword.
    EXPECT_FALSE(heroes->CreateNpc(kKnight)->Equipment().CheckEquip(Make(kSword).get(), 0, true));

    hero.data.level = 5;
    EXPECT_TRUE(equipment.Equip(std::move(crown), 4, true, true));
    // A filled slot is not overwritten. With true as its last argument setEquip checks the fit and
    // refuses the helm, while with false it takes any item, which the test of advancing uses.
    EXPECT_FALSE(equipment.Equip(Make(kCrown), 4, false, true));
    EXPECT_FALSE(equipment.setEquip(Make(kHelm), 4, true));

    uint32_t itemId = 0;
    EXPECT_TRUE(equipment.FindEquip(4, &itemId));
    EXPECT_EQ(itemId, kCrown);
    hero.data.colorLevel = 9;  // beyond its chain
    // With no equipment set for colour level 9 nothing is found, and the caller's itemId keeps its
    // old value.
    EXPECT_FALSE(equipment.FindEquip(0, &itemId));
    EXPECT_EQ(itemId, kCrown);
    EXPECT_EQ(equipment.GetAdvancedId(), 2u);
}

TEST_F(EquipmentTest, BonusesAreTakenBackAsTheyWereGiven) {
    CGameNpc& hero = Recruit(kKnight);
    CEquipContainer& equipment = hero.Equipment();
    equipment.Equip(Make(kSword), 0, true, true);
    equipment.Equip(Make(kHelm), 1, true, true);
    EXPECT_EQ(hero.data[kAttrPhyA].additions, 15);
    EXPECT_EQ(hero.data[kAttrDodge].additions, -4);
    EXPECT_EQ(hero.data[kAttrOrvikD].additions, 6);

    // The level changes behind the container's back, so the hero still has the bonus of the old
    // level. Reading the packet must take back the 15 once given and add 25. Taking back the value
    // of the new level would give 15 - 25 + 25 = 15.
    equipment.GetEquip(0)->equip->level = 3;
    QoPacket packet = PacketOf([&](QoPacket& out) { equipment.Serialize(out); });
    ASSERT_TRUE(equipment.Serialize(packet));
    EXPECT_EQ(hero.data[kAttrPhyA].additions, 25);

    EXPECT_FALSE(equipment.UnEquipAll());
    for (const SAttrValue& attr : hero.data.attrs) EXPECT_EQ(attr.additions, 0);
}

TEST_F(RosterTest, HoldsOneHeroOfAKindAndTheHelpHeroApart) {
    Arrivals arrivals;
    CHeroContainer& roster = user->GetHeroes();
    const uint32_t knightId = Recruit(kKnight).GetObjId();
    // The second knight is refused and must not be announced, or the indexes below would hold more
    // than 0 and 1.
    EXPECT_FALSE(roster.AddHero(heroes->CreateNpc(kKnight)));
    EXPECT_EQ(Recruit(kArcher).name, "Ada");
    EXPECT_EQ(arrivals.indexes, (std::vector{0, 1}));
    // A hero that already has a master cannot join another user's roster.
    EXPECT_FALSE(World()->CreateUser()->GetHeroes().AddHero(roster.GetHero(0)));

    EXPECT_FALSE(roster.GetHero(CHeroContainer::kHelpHeroIndex));
    CGameNpc* lord = heroes->CreateNpc(kLord);
    roster.SetHelpHero(lord);
    int index = 0;
    // The help hero is found by object id under its own index, but a search by hero kind passes it
    // over, so it does not count as owned.
    EXPECT_EQ(roster.FindHero(lord->GetObjId(), &index), lord);
    EXPECT_EQ(index, CHeroContainer::kHelpHeroIndex);
    EXPECT_FALSE(roster.FindHeroByIndex(kLord));

    // Destroyed with true, the hero is gone from the roster at once. The user goes without it, so
    // the test lets 25 pass before it looks for the knight, who must go with his master.
    World()->DestroyObject(roster.GetHero(1), true);
    EXPECT_FALSE(roster.GetHero(1));
    World()->DestroyObject(user);
    Pass(25);
    EXPECT_FALSE(World()->FindObject(knightId));
}

TEST_F(RosterTest, SurvivesTheNetworkAndThePlayersRecord) {
    CGameNpc& knight = Recruit(kKnight);
    knight.data.level = 7;
    knight.Equipment().Equip(Make(kSword), 0, true, true);
    knight.Equipment().enchantPoints = 33;
    Recruit(kArcher);
    Give(kOre, 5);
    CHeroContainer& roster = user->GetHeroes();
    roster.SetHelpHero(heroes->CreateNpc(kLord));
    roster.help.stage = 4;
    roster.help.AddHelpHeroRecord(kLord);

    const auto expectSame = [](const CHeroContainer& read) {
        ASSERT_EQ(read.GetHeroCount(), 2);
        EXPECT_EQ(read.GetHero(0)->GetLevel(), 7);
        // The bonus of the sword must be there exactly once after reading: 0 would mean it was not
        // applied and 30 that it was applied twice.
        EXPECT_EQ(read.GetHero(0)->data[kAttrPhyA].additions, 15);
        EXPECT_EQ(read.GetHero(0)->Equipment().enchantPoints, 33u);
        EXPECT_EQ(read.GetHero(1)->GetNpcId(), kArcher);
        EXPECT_TRUE(read.GetHero(CHeroContainer::kHelpHeroIndex));
        EXPECT_TRUE(read.help.IsFinishHelp(kLord));
        EXPECT_EQ(read.help.stage, 4u);
    };
    qo_lib::QoDict record;
    CGameUser* loaded = World()->CreateUser();
    ASSERT_TRUE(user->Save(&record));
    ASSERT_TRUE(loaded->Load(&record));
    expectSame(loaded->GetHeroes());
    EXPECT_EQ(loaded->GetBags().GetItemCount(kOre), 5);

    QoPacket packet = PacketOf([&](QoPacket& out) { roster.Serialize(out); });
    const size_t objects = World()->GetObjectCount();
    // A packet cut at any of these lengths must be refused. The failed reads go into the live
    // roster, so they may damage it, but the complete packet afterwards must restore it.
    for (int length = 0; length < packet.GetDataSize(); length += 7) {
        QoPacket cut;
        cut.BeginRead(packet.GetData(), length);
        EXPECT_FALSE(roster.Serialize(cut)) << length;
    }
    ASSERT_TRUE(roster.Serialize(packet));
    expectSame(roster);
    Pass(25);
    // The heroes that the reads replaced, and those half read from cut packets, must be destroyed.
    // One lost hero per read would show in this count.
    EXPECT_EQ(World()->GetObjectCount(), objects);

    // The copy takes over the level but belongs to nobody.
    const CGameNpc* copy = heroes->CreateNpcFromExist(roster.GetHero(0));
    EXPECT_EQ(copy->GetLevel(), 7);
    EXPECT_FALSE(copy->GetMaster());
}

TEST_F(HeroRulesTest, SummoningNeedsSoulStonesAndAFriendlyStranger) {
    Give(kSoul, 9);
    // Nine stones are too few for the archer, and the next Give makes up the number. The knight is
    // then refused because he is already in the roster.
    EXPECT_FALSE(heroes->CheckCanCallHero(user, kArcher));
    Give(kSoul);
    Recruit(kKnight);
    EXPECT_TRUE(heroes->CheckCanCallHero(user, kArcher));
    for (const uint32_t npcId : {kKnight, kLord, kGoblin}) EXPECT_FALSE(heroes->CheckCanCallHero(user, npcId)) << npcId;
}

TEST_F(HeroRulesTest, Advancing) {
    CGameNpc& hero = Recruit(kKnight);
    EXPECT_EQ(heroes->CheckCanAdvanced(user, &hero), kAdvanceLacksEquipment);
    // Helms go into all slots unchecked, since advancing asks just whether the slots are filled.
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) hero.Equipment().setEquip(Make(kHelm), slot, false);
    EXPECT_EQ(heroes->CheckCanAdvanced(user, &hero), kAdvanceLacksGold);
    user->data.money = 500;
    EXPECT_EQ(heroes->CheckCanAdvanced(user, &hero), kAdvanceOk);
    // At the maximum colour the answer is that there is no further one, and above it that the hero
    // is invalid.
    CGsCfg::maxcolorlevel = 1;
    EXPECT_EQ(heroes->CheckCanAdvanced(user, &hero), kAdvanceAtLastColor);
    hero.data.colorLevel = 2;
    EXPECT_EQ(heroes->CheckCanAdvanced(user, &hero), kAdvanceInvalid);

    // The entry lists items with their worth in points. The 125 points return two of item 100 for
    // 100 and two of item 200 for 20, and the last 5 are lost. Item 150 is worth 0 and must be
    // skipped, as dividing by it would fail.
    GetGameSpecialIni()->SetEntry("enchant", "item", "100|50|150|0|200|10");
    GetGameSpecialIni()->DelEntry("enchant", "rate");
    hero.Equipment().enchantPoints = 125;
    std::vector<uint32_t> returned;
    heroes->GetEnchantItem(user, &hero, returned);
    EXPECT_EQ(returned, (std::vector<uint32_t>{100, 2, 200, 2}));
}

TEST_F(HeroRulesTest, Evolving) {
    CGameNpc& hero = Recruit(kKnight);
    user->data.money = 100;
    // Souls are checked before gold: star 1 needs 5 of them, and star 2 passes with 6 but costs
    // more than the 100 gold at hand.
    const struct {
        uint8_t star;
        int souls;
        EEvolutionError error;
    } cases[] = {{0, 9, kEvolutionInvalid},   {1, 4, kEvolutionLacksSouls}, {1, 5, kEvolutionOk},
                 {2, 6, kEvolutionLacksGold}, {5, 9, kEvolutionAtLastStar}, {6, 9, kEvolutionInvalid}};
    for (const auto& [star, souls, error] : cases) {
        // Emptied first, so that the bag holds exactly the souls of this case.
        Bag().ClearBag();
        Give(kSoul, souls);
        hero.data.starLevel = star;
        EXPECT_EQ(heroes->CheckCanEvolution(user, &hero), error) << +star;
        // HaveJinhua looks at star and souls but not at gold, so it is true for a hero who lacks
        // gold and for one at the last star.
        EXPECT_EQ(user->GetHeroes().HaveJinhua(), error != kEvolutionInvalid && error != kEvolutionLacksSouls);
    }
}

// Leaving level n costs n hundred, and the requirement ends at level 6.
TEST_F(HeroRulesTest, SkillLevelsStopAtTheFirstLack) {
    CGameNpc& hero = Recruit(kKnight);
    const struct {
        int money, points, wanted, reached, gold;
    } cases[] = {{600, 2, 9, 3, 300}, {599, 9, 9, 3, 300}, {9999, 9, 9, 6, 1500}, {9999, 9, 2, 2, 100}};
    for (const auto& [money, points, wanted, reached, price] : cases) {
        user->data.money = money;
        user->skillPoints.points = points;
        int level = wanted, gold = 0, levels = 0;
        // The wanted level goes in and the reachable one comes out, with the price and the number
        // of levels. The skill itself stays at level 1.
        ASSERT_TRUE(heroes->CheckSkillAddLVS(user, &hero, 11, level, gold, levels));
        EXPECT_EQ(std::tuple(level, gold, levels), std::tuple(reached, price, reached - 1));
        EXPECT_EQ(hero.Skills().FindSkill(11)->level, 1);
    }
    int level = 1, gold = 0, levels = 0;
    EXPECT_FALSE(heroes->CheckSkillAddLVS(user, &hero, 11, level, gold, levels));
    // The last two arguments are gold and points already set aside. The last case left 9999 gold
    // and 9 points, so 9899 leaves just the 100 for the next level, 9900 is one too many, and 9
    // used points leave none.
    EXPECT_TRUE(heroes->CheckSkillCanAddLv(user, &hero, 11, 9899, 8));
    EXPECT_FALSE(heroes->CheckSkillCanAddLv(user, &hero, 11, 9900, 8));
    EXPECT_FALSE(heroes->CheckSkillCanAddLv(user, &hero, 11, 0, 9));
}

TEST_F(HeroRulesTest, TheTalentIsGivenOnceAndHasItsPrices) {
    // The formulas are fixed, so the colour equals the argument, levels above 1 have a talent
    // step, and that step needs 3 items.
    ASSERT_TRUE(GameScript()->RunString(R"(
        function GetNpcColor(level) return level, 0 end
        function GetTalent() return 15 end
        function GetTalentType() return 1 end
        function GetTalentAttribute() return 40 end
        function IsTalentLv(level) return level > 1, 2 end
        function GetLvTalentNeedItem() return 5, 3 end)"));
    CGsCfg::talentOpenColor = 2;
    CGameNpc& hero = Recruit(kKnight);
    EXPECT_EQ(heroes->CheckTalent(user, &hero), kTalentLacksColor);
    hero.data.colorLevel = 2;
    EXPECT_EQ(heroes->CheckTalent(user, &hero), kTalentLacksLevel);
    hero.data.level = 2;
    EXPECT_EQ(heroes->CheckTalent(user, &hero), kTalentLacksItems);
    Give(kOre, 3);
    uint32_t itemId = 0;
    int count = 0;
    EXPECT_EQ(heroes->CheckTalent(user, &hero, &itemId, &count), kTalentOk);
    EXPECT_EQ(itemId, kOre);
    EXPECT_EQ(count, 3);
    // Four checks have run by now and the bonus is still 40, not a multiple of it.
    EXPECT_EQ(hero.data[kAttrPhyA].additions, 40);

    CGsCfg::UpTalentTypeNeed = 50;
    // The user has exactly the 20 diamonds for a new value, which are too few for the 50 of a new
    // type. Kind 3 does not exist.
    user->data.diamonds = CGsCfg::UpTalentValueNeed = 20;
    EXPECT_EQ(heroes->CheckRefresh(user, &hero, kRefreshTalentValue), kTalentOk);
    EXPECT_EQ(heroes->CheckRefresh(user, &hero, kRefreshTalentType), kTalentLacksDiamonds);
    EXPECT_EQ(heroes->CheckRefresh(user, &hero, 3), kTalentInvalid);
}

}  // namespace
