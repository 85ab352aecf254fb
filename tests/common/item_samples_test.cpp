/*
 * Checks the real item and hero tables and scripts against each other, so that a wrong id or a
 * missing text in the data fails a test. Most tests walk all items or all callable heroes, follow
 * each id to the table that should hold it, and name the offending id in the failure. Two go
 * further and compare behaviour: what a present displays with what its formulas give, and a hero's
 * strength before and after an advance. One works on a changed copy of a single item to show which
 * of its lists take precedence.
 */
#include <algorithm>

#include "common/data/language.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/item/item_uses.h"
#include "qo_lib/lua.h"
#include "tests/common/rules_test.h"

namespace {

using ItemSamplesTest = RulesTest;

bool IsItem(uint32_t itemId) {
    return ItemSystem_Shared()->GetItemBaseClass(itemId);
}

// A key without a text comes back as the key itself, and keys are recognised here by their
// underscore. A real text must therefore hold none.
bool IsTranslated(const std::string& text) {
    return !text.empty() && text.find('_') == std::string::npos;
}

TEST_F(ItemSamplesTest, EveryIdAndTextThatAnItemNamesExists) {
    const CGsItem& items = *ItemSystem_Shared();
    for (const CItemBaseClass* item : items.AllItems()) {
        SCOPED_TRACE(item->id);
        EXPECT_TRUE(IsTranslated(item->name) && IsTranslated(item->intro));
        // The description is still a key at this point and has to be looked up, while name and
        // intro already hold their texts.
        EXPECT_TRUE(IsTranslated(LanStringFind(item->desc.c_str())));
        // The two must agree both ways: equipment without equipment values fails, and so do values
        // for an item that cannot be worn.
        EXPECT_EQ(item->useType == CItemBaseClass::kUseEquip, items.GetItemEquip(item->id).has_value());
        for (const auto [npcId, colorLevel] : WearersOf(*item)) EXPECT_TRUE(ResFindNpc(npcId));
        for (const int made : ProductsOf(*item)) {
            const SItemSynthesis* rule = items.GetItemSynthesis(made);
            ASSERT_TRUE(rule && IsItem(made));
            // The link is followed back: the product's recipe must list this item, and only once.
            EXPECT_EQ(std::count(rule->itemIds.begin(), rule->itemIds.end(), item->id), 1);
        }
        if (const SItemSynthesis* rule = items.GetItemSynthesis(item->id)) {
            for (const int material : rule->itemIds) EXPECT_TRUE(IsItem(material));
        }
        if (item->type != CItemBaseClass::kTypeItemBox) continue;
        // One call returns one item, so the script runs many times to reach its rarer outcomes as
        // well.
        for (int draw = 0; draw < 200; ++draw) {
            int drawn = 0, count = 0;
            // Call returns true on failure. In "i:ii" the part before the colon is the argument,
            // the part after it the two results.
            ASSERT_FALSE(GameScript()->Call("GetItemBox_Item", "i:ii", item->id, &drawn, &count));
            EXPECT_TRUE(IsItem(drawn) && count > 0) << drawn;
        }
    }
    EXPECT_TRUE(IsItem(GetRaidsId()));
}

// The popup of a present shows what its formulas give.
TEST_F(ItemSamplesTest, APresentHoldsWhatItShows) {
    constexpr int kPresents[] = {198, 199};
    CGameUser* user = World()->CreateUser();
    for (const CItemBaseClass* item : ItemSystem_Shared()->AllItems()) {
        if (std::count(std::begin(kPresents), std::end(kPresents), item->type) == 0) continue;
        const char* codes = "";
        const char* counts = "";
        ASSERT_FALSE(GameScript()->Call("GetPresentStr", "i:ss", item->id, &codes, &counts));
        std::vector<SReward> content;
        SExprContent context(user);
        context.rewards = &content;
        GameExpr()->ExecuteExprList(item->releaseEnd, context);
        // Without this, a present that gives nothing and shows nothing would pass the comparison
        // below.
        EXPECT_FALSE(content.empty()) << item->id;
        EXPECT_EQ(content, PairRewards(codes, counts)) << item->id;
    }
}

TEST_F(ItemSamplesTest, AnItemKnowsWhatItIsGoodFor) {
    // A copy, since the lists are changed further down and the shared table must stay as it is.
    CItemBaseClass item = *ItemSystem_Shared()->GetItemBaseClass(1009);
    // Takes the item by reference, so the later call sees the changed lists. The result 0 means
    // that the knight is not among the wearers.
    const auto knightsLevel = [&item] {
        for (const auto [npcId, colorLevel] : WearersOf(item)) {
            if (npcId == 101) return colorLevel;
        }
        return 0;
    };
    EXPECT_EQ(knightsLevel(), 2);
    EXPECT_EQ(ProductsOf(item), std::vector{1017});

    // Lists set on the item itself replace what was found before, as the single wearer and single
    // product show. Each hero id is paired with the colour level at the same place.
    item.equipHeroIds = {101};
    item.heroColorLevels = {9};
    item.synthesisEquips = {1001};
    EXPECT_EQ(knightsLevel(), 9);
    EXPECT_EQ(WearersOf(item).size(), 1u);
    EXPECT_EQ(ProductsOf(item), std::vector{1001});
}

TEST_F(ItemSamplesTest, EveryHeroCanGrowToTheEnd) {
    const CGameSystemHero& heroes = *HeroSystem_Shared();
    // An empty list would let the loop pass without checking anything.
    ASSERT_FALSE(heroes.AllCallHeroes().empty());
    for (const SCallHero* call : heroes.AllCallHeroes()) {
        SCOPED_TRACE(call->id);
        const auto* npc = ResFindNpc(call->id);
        const SEvolution* evolution = heroes.FindEvolution(call->id);
        ASSERT_TRUE(npc && evolution && IsItem(call->soulId));
        EXPECT_EQ(evolution->soulId, call->soulId);
        for (const int skillId : npc->colorSkillIds) EXPECT_TRUE(heroes.FindSkillLevel(skillId)) << skillId;

        uint32_t stepId = npc->defaultAdvancedId;
        // Walks the chain of advances, one step for each colour level including the last. A chain
        // that is too short fails at the lookup of step 0; one that is too long leaves an id other
        // than 0 at the end.
        for (int color = npc->defaultColorLevel; color <= CGsCfg::maxcolorlevel; ++color) {
            const SHeroAdvanced* step = heroes.FindHeroAdvanced(stepId);
            ASSERT_TRUE(step) << color;
            for (const uint32_t itemId : step->equipIds) EXPECT_TRUE(ItemSystem_Shared()->GetItemEquip(itemId));
            stepId = step->nextId;
        }
        EXPECT_EQ(stepId, 0u);
    }
}

// An advance uses up the hero's equipment, so the colour level alone must be worth as much.
TEST_F(ItemSamplesTest, AnAdvanceNeverWeakensAHero) {
    for (const SCallHero* call : HeroSystem_Shared()->AllCallHeroes()) {
        CGameNpc& hero = *HeroSystem_Shared()->CreateNpc(call->id);
        // The level stays fixed, so that only equipment and colour level differ between the two
        // measurements.
        hero.data.level = 80;
        for (int color = hero.data.colorLevel; color < CGsCfg::maxcolorlevel; ++color) {
            SCOPED_TRACE(std::to_string(call->id) + " at colour level " + std::to_string(color));
            // The items that fit the slots depend on the colour level, so they are loaded again in
            // each round.
            hero.Equipment().loadCanEquipIndex();
            for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
                const uint32_t itemId = hero.Equipment().GetEquipIndex(slot);
                ASSERT_TRUE(hero.Equipment().Equip(ItemSystem_Shared()->CreateItem(itemId), slot, false, false));
            }
            // Values are recomputed by hand after each change, or the old ones would be compared.
            hero.data.Recompute();
            const int combat = hero.GetHeroCombat();
            const int hitPoints = hero.data.Value(kAttrMaxHp);
            // Only the stronger of the two attacks has to keep up.
            const int attack = std::max(hero.data.Value(kAttrPhyA), hero.data.Value(kAttrMagicA));

            ASSERT_TRUE(hero.Equipment().UnEquipAll());
            ++hero.data.colorLevel;
            hero.data.Recompute();
            EXPECT_GE(hero.GetHeroCombat(), combat);
            EXPECT_GE(hero.data.Value(kAttrMaxHp), hitPoints);
            EXPECT_GE(std::max(hero.data.Value(kAttrPhyA), hero.data.Value(kAttrMagicA)), attack);
        }
    }
}

}  // namespace
