// Every source in an item's list really gives the item, and there is no item that nobody can get.

#include <functional>
#include <map>
#include <set>

#include "common/data/drop_table.h"
#include "common/data/res_table.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/pond/pond_system.h"
#include "common/systems/shop/shop_system.h"
#include "common/systems/tower/tower_system.h"
#include "localserver/game/draw_prizes.h"
#include "qo_lib/ini.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

using Items = std::set<int>;

// One column of a table, as written in the file.
class CellTable : public CGameResTable<std::string> {
public:
    // The column is set before the body runs, because loading calls LoadLine, which reads it. The
    // call reaches the override below even from the constructor, as the object is already a
    // CellTable by then.
    CellTable(const char* file, const char* column) : m_column(column) {
        EXPECT_TRUE(LoadTableFile(*this, file, ETexts::kNone)) << file;
    }

private:
    // Takes the line even when its cell is empty. Tables made from different columns of one file
    // therefore have equal row numbers, and the test of all items relies on that when it reads
    // four of them side by side.
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, std::string& cell, bool) override {
        cell = line[m_column].Str();
        return kRowAccepted;
    }

    const char* const m_column;
};

// The codes of a column, with a hero's soul stones in place of the hero. Counts may be among them, which aren't ids of
// items.
Items Listed(const char* file, const char* column) {
    const CellTable cells(file, column);
    Items items;
    for (const std::string* cell : cells.Rows()) {
        for (const int code : SplitList<int>(*cell, ";,|")) {
            // A code with a hero in it is entered as 3000 plus the hero's id, so hero 12 would
            // count as item 3012. Other codes go in unchanged.
            items.insert(SReward{code}.HeroId() ? 3000 + SReward{code}.HeroId() : code);
        }
    }
    return items;
}

// Joins the codes of all rows of the draw table. Unlike in Listed, heroes are not turned into soul
// stones here.
Items Drawn() {
    CPrizeTable prizes;
    EXPECT_TRUE(LoadTableFile(prizes, "draws.csv", ETexts::kNone));
    Items items;
    for (const SPrizes* row : prizes.Rows()) items.insert(row->codes.begin(), row->codes.end());
    return items;
}

// Joins the fixed drops, the counted drops and the members of the groups, whatever their chances
// or amounts. An unknown stage, or one without drop data, gives an empty set, so a search for an
// item in it fails.
Items Dropped(int32_t stageId) {
    const SNodeInfo* stage = BattleSystem_Shared()->FindSubBattleInfo(stageId);
    const SDropInfo* drops = stage ? ResFindDropInfo(stage->dropId) : nullptr;
    Items items;
    if (!drops) return items;
    for (const auto& drop : drops->fixedDrops) items.insert(drop.itemId);
    for (const auto& drop : drops->countedDrops) items.insert(drop.id);
    for (const auto& group : drops->groups) {
        for (const auto& rate : group.rates) items.insert(rate.itemId);
    }
    return items;
}

class SampleItemsTest : public ProbeTest {
protected:
    // The visit is kept in a member so that it lasts through the test body. Seeding comes after
    // entering, so the draws of a test start from the same point in each run.
    void SetUp() override {
        ProbeTest::SetUp();
        m_visit = Enter();
        qo_lib::qoRandomSeed(1);
    }

    static CGameUser& User() { return *Probe::Annika().user; }

    // Everything that comes out in this many draws.
    static Items Draw(const std::function<void(Items&)>& draw) {
        // An item that comes once in 100 draws would still be missed with a chance of about 2%
        // (0.99 to the power of 400). The fixed seed keeps such a result from changing between
        // runs.
        constexpr int kTries = 400;
        Items items;
        for (int i = 0; i < kTries; ++i) draw(items);
        return items;
    }

    static Items SoldIn(EShop shop) {
        return Draw([shop](Items& items) {
            CShopContainer& shops = User().GetShops();
            // Steps through the levels from 1 to the highest and then starts again: with a highest
            // level of 80, 79 is followed by 80 and 80 by 1. The level stays changed after the
            // draws.
            User().data.level = static_cast<uint8_t>(User().data.level % GetRoleMaxLevel() + 1);
            // The order of EShop matters here: shops before kTowerShop are refreshed by one
            // method, kTowerShop and those behind it by the other.
            EXPECT_TRUE(shop < kTowerShop ? shops.RefreshShop(shop) : shops.RefreshShopTwo(shop));
            for (const SShopInfo& offer : shops.GetShop(shop)->entries) items.insert(static_cast<int>(offer.itemId));
        });
    }

    static Items InThePond() {
        return Draw([](Items& items) {
            for (int kind = 1; kind <= 5; ++kind) items.insert(CGsPondMgr::GetShellItem(kind, 30, 1).itemId);
        });
    }

    static Items InTheTower() {
        Items items = SoldIn(kTowerShop);
        for (int floor = 1; floor <= 30; ++floor) items.insert(CGsBabelMgr::GetRewardInfo(User(), floor).itemId);
        return items;
    }

    static Items OnExpeditions() {
        Items items;
        for (int32_t place = 211; place < 290; ++place) {
            // Numbers without a stage add nothing, since Dropped returns an empty set for them.
            items.merge(Dropped(place));
            for (const SReward& treasure : CGameSystemExplore::GetSDItem(User(), place)) items.insert(treasure.code);
        }
        return items;
    }

    // Its posts have a daily pay.
    static Items InTheCampWar() {
        Items items = SoldIn(kFeatShop);
        items.merge(Listed("campWarPost.csv", "rewardIcon"));
        return items;
    }

    static Items InVipPacks() {
        Items items;
        // The pointer is the loop's condition, so the walk ends at the first level without a pack,
        // and a pack behind such a gap would not be seen.
        for (uint8_t level = 1; const auto pack = CGameSystemShop::GetVipPacksInfo(level); ++level) {
            items.insert(pack->itemId);
        }
        return items;
    }

private:
    Visit m_visit;
};

// Goes through the item table row by row. An item needs a recipe, a stage or a named source; its
// stages must drop it, and its named sources must hold it in the sets built up front.
TEST_F(SampleItemsTest, EachBringsTheItemAndEveryItemHasOne) {
    const std::string dust = GetSpecialSetting("enchant", "item").value;
    const std::vector<int> dusts = SplitList<int>(dust, "|");
    // Maps the text of a source to the value that column otherSource must have and to the items
    // found there. An item with the lottery text needs "3" at the same position and must be among
    // Drawn(). Entries are evaluated from top to bottom, so moving one changes which random
    // numbers the others get.
    const std::map<std::string, std::pair<std::string, Items>> ways = {
        {"$L:item_source_chests$", {"1", Listed("starget.csv", "Item")}},
        {"$L:item_source_recharge$", {"2", InVipPacks()}},
        {"$L:item_source_lottery$", {"3", Drawn()}},
        {"$L:item_source_arena$", {"5", SoldIn(kPveOrvikShop)}},
        {"$L:item_source_war$", {"6", InTheCampWar()}},
        {"$L:item_source_advance$", {"0", Items(dusts.begin(), dusts.end())}},
        {"$L:item_source_shop$", {"0", SoldIn(kGeneralShop)}},
        {"$L:item_source_merchant$", {"0", SoldIn(kMerchantShop)}},
        {"$L:item_source_pond$", {"0", InThePond()}},
        {"$L:item_source_tower$", {"0", InTheTower()}},
        {"$L:item_source_explore$", {"0", OnExpeditions()}},
        {"$L:item_source_offers$", {"0", Listed("packages.csv", "itemId")}},
    };
    const CellTable ids("itemtalbe.csv", "ID");
    const CellTable stages("itemtalbe.csv", "BattleId");
    const CellTable kinds("itemtalbe.csv", "otherSource");
    const CellTable texts("itemtalbe.csv", "otherSourceDesc");
    for (size_t row = 0; row < ids.Rows().size(); ++row) {
        SCOPED_TRACE("item " + *ids.Rows()[row]);
        const int id = std::stoi(*ids.Rows()[row]);
        const std::vector<int> stageIds = SplitList<int>(*stages.Rows()[row]);
        for (const int stage : stageIds) {
            EXPECT_TRUE(Dropped(stage).count(id)) << "stage " << stage;
            // A stage of type kStageOnce is not accepted as a source, even if it drops the item.
            EXPECT_NE(BattleSystem_Shared()->FindSubBattleInfo(stage)->type, kStageOnce) << "stage " << stage;
        }

        const auto names = SplitList<std::string>(*texts.Rows()[row]);
        const auto leads = SplitList<std::string>(*kinds.Rows()[row]);
        const bool isMade = ItemSystem_Shared()->GetItemSynthesis(id) != nullptr;
        EXPECT_TRUE(isMade || !stageIds.empty() || !names.empty()) << "nobody can get it";
        // Stops the test on a mismatch, because the loop reads both lists with one index.
        ASSERT_EQ(names.size(), leads.size());
        for (size_t i = 0; i < names.size(); ++i) {
            const auto way = ways.find(names[i]);
            // This has to be an ASSERT too: the lines after it read through the iterator.
            ASSERT_NE(way, ways.end()) << names[i];
            EXPECT_EQ(leads[i], way->second.first) << names[i] << " has another window";
            EXPECT_TRUE(way->second.second.count(id)) << names[i];
        }
    }
}

// Looks the other way round: whatever the pond and the treasures of the expeditions hand out must
// be known to the item system. Stage drops and shops are left out.
TEST_F(SampleItemsTest, ScriptsGiveNoneThatTheTableLacks) {
    Items given = InThePond();
    for (int32_t place = 211; place < 290; ++place) {
        for (const SReward& treasure : CGameSystemExplore::GetSDItem(User(), place)) given.insert(treasure.code);
    }
    // Without this an empty set would pass, as the loop below would have nothing to check.
    EXPECT_GT(given.size(), 10u);
    for (const int id : given) EXPECT_TRUE(ItemSystem_Shared()->GetItemBaseClass(static_cast<uint32_t>(id))) << id;
}

}  // namespace
}  // namespace localserver
