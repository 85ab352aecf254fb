/*
 * Tests the checks of the item system on the small tables of the fixture: using, making,
 * exchanging, smithing and equipping items. Nearly all calls only ask whether something is
 * possible and what it would cost, so a test can repeat them on the same bag while it changes one
 * condition at a time. Costs and permitted counts come back through reference or pointer
 * arguments, and some of these are also inputs that carry over to the next call. Where several
 * conditions fail together, the expected error shows which one is reported.
 */
#include <climits>

#include "common/data/script_config.h"
#include "qo_lib/lua.h"
#include "tests/common/item_fixture.h"

namespace {

using ItemSystemTest = ItemRulesTest;

TEST_F(ItemSystemTest, UseIsLimitedByLevelFormulaAndBag) {
    Give(kPotion, 5);
    int count = 10, failed = -1;
    // The potion needs level 2, which the new player has not reached.
    EXPECT_FALSE(items->CheckUseItem(user, kPotion, 0, count, -1));
    user->data.level = 2;
    EXPECT_FALSE(items->CheckUseItem(user, kOre, 0, count, -1));
    EXPECT_TRUE(items->CheckUseItemId(user, Bag().GetItemWithGrid(0)->objId, count, -1));
    // The wish for 10 is cut to the smallest limit: 5 are in the bag, but the potion's row allows
    // 3 at once.
    EXPECT_EQ(count, 3);

    Bag().SubItemCount(kPotion, 4, kItemLogNone);
    // One potion is left, so count falls to 1 and the second condition, ProbeMultiplier>1, no
    // longer holds. Its index, counted from 0, is reported in failed.
    EXPECT_FALSE(items->CheckUseItem(user, kPotion, 0, count, -1, &failed));
    EXPECT_EQ(count, 1);
    EXPECT_EQ(failed, 1);
}

TEST_F(ItemSystemTest, MissingMaterialsAreMadeInTurn) {
    Give(kHelm);
    Give(kOre, 3);
    ItemCounts materials;
    int gold = 0;
    // The sword needs two helms and one ore. The second helm must be made from three ores, so four
    // are needed and three are there.
    EXPECT_FALSE(items->GetSynthesisItem(user, kSword, 1, materials, gold));

    Give(kOre);
    ASSERT_TRUE(items->GetSynthesisItem(user, kSword, 1, materials = {}, gold = 0));
    EXPECT_EQ(materials, (ItemCounts{{kHelm, 1}, {kOre, 4}}));
    // 100 for the sword and 10 for the helm made on the way.
    EXPECT_EQ(gold, 110);

    ESynthesisError error = kSynthesisOk;
    EXPECT_FALSE(items->CheckItemSynthesis(user, kSword, 1, materials, gold, &error));
    EXPECT_EQ(error, kSynthesisLacksGold);
    // The player has no gold here either, so lacking material is reported before lacking gold.
    EXPECT_FALSE(items->CheckItemSynthesis(user, kSword, 1, {{kOre, 5}}, gold, &error));
    EXPECT_EQ(error, kSynthesisLacksMaterial);
    // One helm is in the bag and nine more would exceed the nine that its row allows.
    EXPECT_FALSE(items->CheckItemSynthesis(user, kHelm, 9, materials, gold, &error));
    EXPECT_EQ(error, kSynthesisLacksRoom);
    user->data.money = 110;
    EXPECT_TRUE(items->CheckItemSynthesis(user, kSword, 1, materials, gold));
}

TEST_F(ItemSystemTest, RecipesThatNeedEachOtherAndHugeCountsFail) {
    ItemCounts materials;
    int gold = 0;
    EXPECT_FALSE(items->GetSynthesisItem(user, kHen, 1, materials, gold));
    // Enough ore for the wrapped amount, so only a check made without overflow can refuse.
    Give(kOre, 99);
    EXPECT_FALSE(items->GetSynthesisItem(user, kHelm, 0x55555556, materials, gold));  // times three, it would wrap to 2
}

TEST_F(ItemSystemTest, ChipsNeedRoomForWhatTheyMake) {
    Give(kChip, 20);  // a full stack
    ESynthesisError error = kSynthesisOk;
    int gold = 260;
    EXPECT_TRUE(items->CheckChipSynthesis(user, kChip, gold, 4));
    // Gold is both budget and result: four crowns at 50 leave 60 of 260. The next call starts with
    // these 60 and cannot pay for two.
    EXPECT_EQ(gold, 60);
    EXPECT_FALSE(items->CheckChipSynthesis(user, kChip, gold, 2, &error));
    EXPECT_EQ(error, kSynthesisLacksGold);
    // Five crowns would take 25 chips.
    EXPECT_FALSE(items->CheckChipSynthesis(user, kChip, gold = 999, 5, &error));
    EXPECT_EQ(error, kSynthesisLacksMaterial);
    Give(kCrown, 9);
    EXPECT_FALSE(items->CheckChipSynthesis(user, kChip, gold, 1, &error));
    EXPECT_EQ(error, kSynthesisLacksRoom);
    // Ore is part of recipes too, but of none that has type 1 in synthesis.csv.
    EXPECT_FALSE(items->CheckChipSynthesis(user, kOre, gold, 1));
}

TEST_F(ItemSystemTest, SoulStonesAreExchanged) {
    CGsCfg::RandomOneDiamond = 20;
    CGsCfg::RandomFiveDiamond = 80;
    CGsCfg::RandomCost = 3;
    CGsCfg::costchipnum = 5;
    user->data.diamonds = 79;
    Give(kSoul, 15);
    const struct {
        int count;
        uint32_t target;
        // Without a target hero each exchange takes 3 chips, with one it takes 5. So 5 exchanges
        // use exactly the 15 chips but cost 80 diamonds, one too many, and 6 would need 18 chips.
        // The lord has no soul in call.csv, and 999 is no hero at all. INT_MAX times the price
        // does not fit into an int and must still count as too much.
        EChangeChipError error;
    } cases[] = {{4, 0, kChangeChipOk},
                 {5, 0, kChangeChipLacksDiamonds},
                 {6, 0, kChangeChipLacksChips},
                 {3, kArcher, kChangeChipOk},
                 {4, kArcher, kChangeChipLacksChips},
                 {1, kLord, kChangeChipUnlikeHeroes},
                 {1, 999, kChangeChipUnlikeHeroes},
                 {INT_MAX, 0, kChangeChipLacksChips}};
    for (const auto& [count, target, expected] : cases) {
        EChangeChipError error{};
        EXPECT_EQ(items->CheckChangeChip(user, count, kKnight, target, &error), expected == kChangeChipOk) << count;
        EXPECT_EQ(error, expected) << count;
    }
}

// The sword goes from level 1 to 4, for 100, 200 and 300 points.
TEST_F(ItemSystemTest, SmithingGoesUpAndDownWithinTheItemsLevels) {
    const auto sword = Make(kSword);
    const auto state = [&] { return std::pair<int, int>(sword->equip->level, sword->equip->exp); };
    uint32_t exp = 350;
    items->AddEquipSmithingExp(user, sword.get(), exp);
    // 100 and 200 points pay for two levels, and 50 remain.
    EXPECT_EQ(state(), std::pair(3, 50));
    EXPECT_EQ(exp, 350u);

    items->AddEquipSmithingExp(user, sword.get(), exp = 1000);
    EXPECT_EQ(state(), std::pair(4, 0));
    // exp returns what was used: 250 points were missing to the last level, the other 750 are not
    // taken.
    EXPECT_EQ(exp, 250u);
    EXPECT_FALSE(items->CheckEquipAddExp(user, sword.get()));

    items->subEquipSmithingExp(user, sword.get(), 320);
    // Level 4 stands for 600 points in all. Less 320 that is 280: 100 for the first level and 180
    // towards the next.
    EXPECT_EQ(state(), std::pair(2, 180));
    items->subEquipSmithingExp(user, sword.get(), UINT32_MAX);
    EXPECT_EQ(state(), std::pair(1, 0));
}

TEST_F(ItemSystemTest, SmithingHasItsPrices) {
    const auto sword = Make(kSword);
    sword->equip->exp = 40;
    GameScript()->RunString("function GetEnchantDiamond(color, exp, factor) return color + exp * factor end");
    int diamonds = 0, missing = 0;
    EXPECT_FALSE(items->CheckOneKeySmith(user, sword.get(), &diamonds, &missing));
    EXPECT_EQ(missing, 560);
    EXPECT_EQ(diamonds, 1682);
    EXPECT_EQ(sword->equip->level, 1);
    user->data.diamonds = diamonds;
    EXPECT_TRUE(items->CheckOneKeySmith(user, sword.get()));
    GameScript()->RunString("GetEnchantDiamond = nil");
    // If the script fails, the smithing is refused, however many diamonds there are.
    EXPECT_FALSE(items->CheckOneKeySmith(user, sword.get()));

    Give(kOre, 3);
    int gold = 0;
    uint32_t exp = 0;
    EXPECT_FALSE(items->CheckCanSmith(user, sword.get(), {{kOre, 3}}, &gold, &exp));
    // Three ores feed 7 points each, and each of the 21 points costs 2 gold. Both sums are filled
    // in although the player cannot pay.
    EXPECT_EQ(gold, 42);
    EXPECT_EQ(exp, 21u);
    user->data.money = 999;
    EXPECT_TRUE(items->CheckCanSmith(user, sword.get(), {{kOre, 3}}));
    EXPECT_FALSE(items->CheckCanSmith(user, sword.get(), {{kOre, 4}}));
    // A negative count must not pass as an amount that the bag covers.
    EXPECT_FALSE(items->CheckCanSmith(user, sword.get(), {{kOre, 3}, {kPotion, -1}}));
}

// The slots take sword, helm, helm, helm, a crown that needs level 5, and helm.
TEST_F(ItemSystemTest, EquippingInOneGoPromisesNothingTwice) {
    Recruit(kKnight);
    Give(kSword);
    Give(kHelm);
    Give(kCrown);
    Give(kOre, 6);
    const auto plan = [&](int money) {
        user->data.money = money;
        std::map<int, SKeyEquip> picks;
        int gold = 0;
        bool affordable = false;
        EXPECT_TRUE(items->GetOneKeyEquip(user, 0, picks, &gold, &affordable));
        std::string text = "------";
        // One character for each slot: b for taken from the bag, s for made, and a dash for left
        // empty.
        for (const auto& [slot, pick] : picks) text[slot] = pick.source == SKeyEquip::kFromBag ? 'b' : 's';
        return text + " " + std::to_string(gold) + (affordable ? "" : " poor");
    };
    // The only helm goes to the second slot, and six ores make two more for 10 gold each. Nothing
    // is left for the last slot.
    EXPECT_EQ(plan(100), "bbss-- 20");
    EXPECT_EQ(plan(19), "bbs--- 10 poor");
}

}  // namespace
