#include "common/protocol/shop.h"

#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_system.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class ShopServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        m_visit = Enter();
    }

    static CGameUser& User() { return *Probe::Annika().user; }
    static CShop& Goods(EShop shop) { return *User().GetShops().GetShop(shop); }
    static void Win(int stages) { Count(Probe::Annika(), Deed::kStageWin, 1, stages); }

private:
    Visit m_visit;
};

TEST_F(ShopServerTest, AnOfferIsPaidOnce) {
    for (const auto& [shop, purse] : {std::pair{kTowerShop, &User().tower.patches},
                                      {kOrvikShop, &User().orvik.patches},
                                      {kLbsShop, &User().lbs.fragments}}) {
        SCOPED_TRACE(shop);
        const SShopInfo offer = Goods(shop).entries.at(0);
        const auto price = static_cast<int32_t>(CGameSystemShop::PriceOf(offer, shop)->amount);
        *purse = 2 * price;
        for (int i = 0; i < 2; ++i) Ask(c2s_shop::kBuy, int32_t{shop}, offer.entryId);
        EXPECT_EQ(*purse, price);
        EXPECT_EQ(User().GetBags().GetItemCount(offer.itemId), offer.amount);
        User().GetBags().SubItemCount(offer.itemId, offer.amount, kItemLogNone);
    }
}

TEST_F(ShopServerTest, NewGoodsGrowDearerUntilTheNextDay) {
    const auto price = [] { return ShopSystem_Shared()->DiamondRefreshPrice(User(), kTowerShop).value_or(0); };
    const int firstPrice = price();
    const uint32_t refreshed = Goods(kTowerShop).lastRefreshTime;
    User().data.diamonds = firstPrice;
    for (int i = 0; i < 2; ++i) Ask(c2s_shop::kDiamondRefresh, int32_t{kTowerShop});  // the second lacks diamonds
    EXPECT_EQ(User().data.diamonds, 0);
    EXPECT_GT(price(), firstPrice);
    EXPECT_EQ(Goods(kTowerShop).lastRefreshTime, refreshed);

    Ask(c2s_shop::kReset, int32_t{kTowerShop});  // a client may be early
    EXPECT_GT(price(), firstPrice);
    clock.Pass(24 * 3600 * 1000);
    Ask(c2s_shop::kReset, int32_t{kTowerShop});
    EXPECT_EQ(price(), firstPrice);
}

TEST_F(ShopServerTest, TheMerchantComesAfterEveryFifthWinAndLeavesAfterHisHour) {
    const auto look = [] {
        for (int i = 0; i < 2; ++i) Ask(c2s_shop::kCheckMerchant);
        return User().merchant.present;
    };
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_FALSE(look());
        Win(4);
        EXPECT_FALSE(look());
        Win(1);
        EXPECT_TRUE(look());
        EXPECT_FALSE(Goods(kMerchantShop).entries.empty());
        Ask(c2s_shop::kMerchantGone);
        EXPECT_TRUE(User().merchant.present);
        clock.Pass((GetMerchantStaySeconds() + 1) * 1000);
        Ask(c2s_shop::kMerchantGone);
        EXPECT_TRUE(!User().merchant.present && Goods(kMerchantShop).entries.empty());
    }
    User().AddRewardVip(10'000'000);
    Tick();
    EXPECT_TRUE(User().merchant.present);
}

TEST_F(ShopServerTest, TheMerchantKeepsHisGoodsUntilHeLeaves) {
    const auto winFive = [this] {
        clock.Pass(1000);
        Win(5);
        Ask(c2s_shop::kCheckMerchant);
        return std::pair(User().merchant.arrivalTime, Goods(kMerchantShop).entries.at(0).entryId);
    };
    const auto first = winFive();
    EXPECT_EQ(winFive(), first);
    clock.Pass((GetMerchantStaySeconds() + 1) * 1000);
    Ask(c2s_shop::kMerchantGone);
    EXPECT_GT(winFive().first, first.first);

    User().merchant.arrivalTime += 30 * 24 * 3600;  // the clock was ahead when he came
    const Visit again = Enter();
    clock.Pass((GetMerchantStaySeconds() + 1) * 1000);
    EXPECT_FALSE(IsMerchantStaying(User()));
}

}  // namespace
}  // namespace localserver
