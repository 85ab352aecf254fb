/*
 * Checks when a shop's stock is due for a refresh and when a purchase is allowed. The refresh test
 * hands plain times to static functions. The purchase test fills the shops of the fixture's user,
 * sets the matching purse and asks CheckBuyItem, which answers with an EBuyError, or with nothing
 * for an offer it cannot find.
 */
#include "common/model/item/bags.h"
#include "common/systems/item/item_system.h"
#include "common/systems/shop/currencies.h"
#include "common/systems/shop/shop_system.h"
#include "qo_lib/ini.h"
#include "tests/common/account_test.h"

namespace {

using ShopRulesTest = AccountTest;

uint32_t OnMarch(int day, int hour, int minute = 0) {  // it is noon of the 3rd
    return static_cast<uint32_t>(qo_lib::QoTime(2025, 3, day, hour, minute, 0).seconds);
}

TEST_F(ShopRulesTest, EachShopNeedsItsResetHour) {
    for (const auto& [hours, isEnough] :
         {std::pair{"5|5|5|5|5|5", false}, {"5|5|5|5|5|5|5|5", false}, {"", false}, {"5||5|5|5|5|5|5", true}}) {
        // Seven hours are needed, one per shop. The last case has eight places but seven numbers,
        // so an empty place does not count.
        Set("shopTime", "shopReset", hours);
        EXPECT_EQ(CGameSystemShop().Init(qo_lib::QoIni()), isEnough) << hours;
    }
}

TEST_F(ShopRulesTest, ARefreshIsDueOnceAtItsHour) {
    const std::optional<int> notToday;
    // At noon the hour 12 has come and 18 has not. A refresh at 23:00 yesterday covers yesterday's
    // 21:00 but not today's 9:00.
    struct {
        uint32_t last;
        int hour;
        bool isDue;
        std::optional<int> next;
    } const cases[] = {
        {OnMarch(3, 9, 30), 9, false, notToday},
        {OnMarch(3, 9, 30), 12, true, 12},
        {OnMarch(3, 9, 30), 18, false, 18},
        {OnMarch(2, 23), 21, false, 21},
        {OnMarch(2, 23), 9, true, 9},
        {OnMarch(2, 10, 59), 21, true, 21},  // more than 25 hours ago
        {0, 9, true, notToday},
        {OnMarch(3, 13), 9, false, notToday},  // the other end's clock is ahead
        {OnMarch(300, 0), 9, true, notToday},  // the clock was
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(testing::Message() << "line " << &test - cases);
        EXPECT_EQ(CGameSystemShop::CheckRefresh(test.last, test.hour), test.isDue);
        EXPECT_EQ(CGameSystemShop::GetNextRefreshTime(test.last, test.hour), test.next);
    }
}

TEST_F(ShopRulesTest, EachShopTakesItsOwnCurrency) {
    constexpr int kPotion = 2001;
    constexpr int kPieces = 5;
    const CGameSystemShop& rules = *ShopSystem_Shared();
    user->data.level = 30;
    user->merchant.arrivalTime = GetServerTime();
    int32_t* const purses[] = {&user->data.money,    &user->data.diamonds, &user->tower.patches,
                               &user->orvik.patches, &user->lbs.fragments, &user->pveOrvik.patches,
                               &user->campWar.feats};
    // Both lists follow the shop indexes, so a new shop needs an entry at the same place in each.
    const EBuyError errors[] = {kBuyLacksGold,         kBuyLacksDiamonds,      kBuyLacksTowerPatches,
                                kBuyLacksOrvikPatches, kBuyLacksDuelFragments, kBuyLacksPveOrvikPatches,
                                kBuyLacksFeats};
    for (int index = 0; index < kShopCount; ++index) {
        SCOPED_TRACE(index);
        CShop& shop = *user->GetShops().GetShop(index);
        shop.addItem(kPotion, kPieces);
        SShopInfo& offer = shop.entries.front();
        // One coin short is refused and the exact price is enough. Paying must then empty the very
        // purse that was checked.
        const SShopPrice price = *CGameSystemShop::PriceOf(offer, index);
        *purses[index] = static_cast<int32_t>(price.amount) - 1;
        EXPECT_EQ(rules.CheckBuyItem(*user, index, offer.entryId), errors[index]);
        ++*purses[index];
        EXPECT_EQ(rules.CheckBuyItem(*user, index, offer.entryId), kBuyAllowed);
        user->RemoveCurrency(ECostType{price.costType}, static_cast<int32_t>(price.amount));
        EXPECT_EQ(*purses[index], 0);

        // The purse is empty now and the offer stays sold below, so the answers also show an
        // order: room is checked before sold out, and sold out before money.
        offer.sold = 1;
        EXPECT_EQ(rules.CheckBuyItem(*user, index, offer.entryId), kBuySoldOut);
        offer.amount = 100000;  // more than a stack holds
        EXPECT_EQ(rules.CheckBuyItem(*user, index, offer.entryId), kBuyLacksRoom);
        EXPECT_EQ(rules.CheckBuyItem(*user, index, offer.entryId + 1), std::nullopt);
    }
    EXPECT_EQ(rules.CheckBuyItem(*user, -1, 0), std::nullopt);
    EXPECT_EQ(rules.CheckBuyItem(*user, kShopCount, 0), std::nullopt);
}

TEST_F(ShopRulesTest, AHugeOfferDoesNotBecomeCheap) {
    SShopInfo offer;
    offer.itemId = 2004;
    // At over 1000 apiece the price passes 2,000,000,000,000, which 32 bits cannot hold.
    offer.amount = 2'000'000'000;
    EXPECT_GT(CGameSystemShop::PriceOf(offer, kGeneralShop)->amount, int64_t{offer.amount} * 1000);
}

}  // namespace
