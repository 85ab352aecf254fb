/*
 * Compares the packs offered for the VIP levels with the game's tables: each must cost less than
 * its pieces bought singly, and its item must yield the very rewards it shows. A second test takes
 * one user through the refusals to the permission to buy, then swaps the script function
 * GetVipPacksInfo for its own to set the price.
 */
#include "common/data/vip_table.h"
#include "common/expr/game_expression.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/systems/shop/cost_type.h"
#include "common/systems/shop/shop_system.h"
#include "qo_lib/lua.h"
#include "tests/common/rules_test.h"

namespace {

class VipPacksTest : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(RulesTest::SetUp());
        user = World()->CreateUser();
    }
    CGameUser* user = nullptr;
};

TEST_F(VipPacksTest, EachLevelHasOneThatHoldsWhatItShows) {
    EXPECT_FALSE(CGameSystemShop::GetVipPacksInfo(0));
    // Asking for the row of level + 1 ends the loop one level before the table's last.
    for (uint8_t level = 1; ResFindVipInof(level + 1); ++level) {
        SCOPED_TRACE(int{level});
        const std::optional<SVipPacks> pack = CGameSystemShop::GetVipPacksInfo(level);
        const CItemBaseClass* item = pack ? ItemSystem_Shared()->GetItemBaseClass(pack->itemId) : nullptr;
        ASSERT_TRUE(item);
        EXPECT_LT(pack->FullPrice(), int64_t{item->prices[kCostDiamonds]} * pack->itemCount);

        std::vector<SReward> content;
        SExprContent context(user);
        context.rewards = &content;
        // Because context.rewards is set, the list's rewards are gathered in content, and the
        // comparison covers their order too.
        GameExpr()->ExecuteExprList(item->releaseEnd, context);
        EXPECT_EQ(content, PairRewards(pack->showIds, pack->showCounts));
    }
}

TEST_F(VipPacksTest, IsForThoseWhoHaveTheLevelAndTheFullPrice) {
    // The user lacks both level and diamonds here, so the answer shows which is reported first.
    EXPECT_EQ(CGameSystemShop::CanBuyVipPacks(*user, 1), kBuyLacksDiamonds);
    user->data.diamonds = 100000;
    EXPECT_EQ(CGameSystemShop::CanBuyVipPacks(*user, 1), kBuyLacksVipLevel);
    user->AddRewardVip(60);
    EXPECT_EQ(CGameSystemShop::CanBuyVipPacks(*user, 1), kBuyAllowed);
    EXPECT_EQ(CGameSystemShop::CanBuyVipPacks(*user, 2), kBuyLacksVipLevel);
    user->AddVipPacks(1);
    EXPECT_EQ(CGameSystemShop::CanBuyVipPacks(*user, 1), kBuySoldOut);

    // The price is that of all pieces.
    GameScript()->RunString("function GetVipPacksInfo() return { itemID = 2001, itemNum = 3, price = 40000 } end");
    // 3 pieces at 40000 make 120000, more than the 100000 diamonds set above; a single piece would
    // be affordable.
    EXPECT_EQ(CGameSystemShop::CanBuyVipPacks(*user, 0), kBuyLacksDiamonds);
    GameScript()->RunString("GetVipPacksInfo = nil");
    EXPECT_EQ(CGameSystemShop::CanBuyVipPacks(*user, 0), kBuyNotOffered);
}

}  // namespace
