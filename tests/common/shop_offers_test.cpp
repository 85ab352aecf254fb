// What the rules let a player buy of the packages, in the login shop and of the growth fund.

#include "common/data/script_config.h"
#include "common/model/item/bags.h"
#include "common/systems/item/item_system.h"
#include "common/systems/shop/shop_system.h"
#include "tests/common/account_test.h"

namespace {

constexpr uint32_t kPotion = 2005;

// Each test starts with a player of level 10 who has 1000 diamonds. The prices below are chosen to
// meet or just miss that sum.
class ShopOffersTest : public AccountTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        ASSERT_TRUE(ShopSystem_Shared());
        user->data.level = 10;
        user->data.diamonds = 1000;
    }

    static CGameSystemShop& Shop() { return *ShopSystem_Shared(); }
};

// The changes pile up and are not taken back, so each new answer also shows that its rule is
// tested before those broken earlier. Room, for instance, is reported although a diamond is still
// missing.
TEST_F(ShopOffersTest, TheFirstRuleThatAPackageBreaksIsTold) {
    CShopContainer& shops = user->GetShops();
    SPackageList list;
    const auto check = [&](uint32_t id = 1) {
        // The list is handed over again on each call because the test keeps changing its own copy.
        Shop().SetPackageInfo(list);
        return Shop().CheckBuyPackage(*user, id);
    };
    // Package 1 has a stock of 5 and holds 2 potions at 500 each, which is exactly the 1000
    // diamonds the player has. It may be bought 3 times.
    list = {0, 0, 7, 0, {{1, 5, 500, kPotion, 2, 3}, {2, 5, UINT32_MAX, kPotion, 2, 3}}};
    EXPECT_EQ(check(), kBuyNotOffered);  // the player's purchases are from another list
    shops.packageListVersion = 7;
    EXPECT_EQ(check(), kBuyAllowed);
    EXPECT_EQ(check(3), kBuyNotOffered);
    EXPECT_EQ(check(2), kBuyLacksDiamonds);  // more than 32 bits hold
    --user->data.diamonds;
    EXPECT_EQ(check(), kBuyLacksDiamonds);
    list.packages.front().itemCount = 10000;
    EXPECT_EQ(check(), kBuyLacksRoom);
    shops.packagesBought[1] = 3;
    EXPECT_EQ(check(), kBuyLimitReached);
    list.packages.front().stock = 0;
    EXPECT_EQ(check(), kBuySoldOut);
    list.state = SPackageList::kClosed;
    EXPECT_EQ(check(), kBuyNotOffered);
}

TEST_F(ShopOffersTest, TheLoginShopKeepsItsHoursAlsoOverMidnight) {
    // The opening hour belongs to the open time and the closing hour does not. From 5 to 4 the
    // shop is closed just for the hour from 4 to 5, and equal hours mean that it is open all day.
    struct {
        int opens, closes, hour;
        bool isOpen;
    } const cases[] = {{5, 4, 3, true},  {5, 4, 4, false},  {5, 4, 5, true},    {8, 20, 7, false},
                       {8, 20, 8, true}, {8, 20, 19, true}, {8, 20, 20, false}, {6, 6, 6, true}};
    for (const auto& row : cases) {
        // Moves on by whole hours until the wanted one is reached, at least once, so the clock
        // never has to go back.
        do clock.Pass(3600'000);
        while (qo_lib::QoTime().hour != row.hour);
        CGsCfg::openlogin = row.opens;
        CGsCfg::closelogin = row.closes;
        EXPECT_EQ(Shop().CanOpenLoginShop(*user), row.isOpen) << row.opens << '-' << row.closes << " at " << row.hour;
    }
    // The last row left the shop open around the clock, so only the level can refuse now.
    user->data.level = 9;
    EXPECT_FALSE(Shop().CanOpenLoginShop(*user));
}

TEST_F(ShopOffersTest, OnlyAnOfferThatExistsCanBeBoughtOrSold) {
    CShopContainer::LoginOffer& offer = user->GetShops().loginOffer;
    EXPECT_FALSE(offer.IsBought() || Shop().CanBuyLoginShop(*user));
    // Two potions at 500 cost exactly the 1000 diamonds. At 501 they cost 1002 and are out of
    // reach.
    offer = {kPotion, 2, 500, 0};
    EXPECT_TRUE(Shop().CanBuyLoginShop(*user));
    offer.unitPrice = 501;
    EXPECT_FALSE(Shop().CanBuyLoginShop(*user));
    offer = {kPotion, 2, 500, 1};
    EXPECT_TRUE(offer.IsBought());
    EXPECT_FALSE(Shop().CanBuyLoginShop(*user));
}

TEST_F(ShopOffersTest, TheFundPaysWhatIsReachedAndNotYetTaken) {
    constexpr uint16_t kFromLevel10 = 1, kFromLevel20 = 2, kFromOneBuyer = 21, kFromFiveBuyers = 22;
    EXPECT_FALSE(Shop().CheckBuyGrowth(*user));  // the player's VIP level is too low
    // The fund asks for a VIP level above growVipLv, and these points raise the player to it.
    user->AddRewardVip(300);
    user->UpdateVipInfo();
    ASSERT_EQ(user->GetVipLevel(), CGsCfg::growVipLv + 1);
    EXPECT_TRUE(Shop().CheckBuyGrowth(*user));
    // The level is reached, but without having bought the fund the player gets nothing.
    EXPECT_FALSE(Shop().CheckGetGrowth(*user, kFromLevel10));

    user->growthFund.bought = 1;
    // Four buyers are enough for the reward that needs one and one short for the reward that needs
    // five.
    Shop().SetGrowthBuyers(4);
    EXPECT_FALSE(Shop().CheckBuyGrowth(*user));
    for (const uint16_t reached : {kFromLevel10, kFromOneBuyer}) EXPECT_TRUE(Shop().CheckGetGrowth(*user, reached));
    for (const uint16_t ahead : {kFromLevel20, kFromFiveBuyers}) EXPECT_FALSE(Shop().CheckGetGrowth(*user, ahead));
    // An id that is not in the table is refused like a reward out of reach.
    EXPECT_FALSE(Shop().CheckGetGrowth(*user, 99));
    user->AddGrowth(kFromLevel10);
    EXPECT_FALSE(Shop().CheckGetGrowth(*user, kFromLevel10));
}

}  // namespace
