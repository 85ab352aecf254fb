// The packages, the login shop and the growth fund, against the local servers.

#include "client/core/requests.h"
#include "client/systems/shop_client.h"
#include "common/model/item/bags.h"
#include "common/protocol/shop.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

constexpr uint32_t kPotions = 1;  // a package: one potion for 20, twice for each player
constexpr uint32_t kScale = 4;    // one dragon scale for 90, for the first buyer
constexpr uint32_t kPotion = 2005;
constexpr uint16_t kFirstPayment = 1;

class ShopOffersOnlineTest : public OnlineTest {
protected:
    bool Enter() { return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame(); }
    // The servers restart as well, so what is checked afterwards has outlived their memory.
    bool LogInAgain() {
        ExitApp();
        return RestartServers() && Enter();
    }
    void PassHours(int hours) {
        // The cast comes before the multiplication, which would overflow an int from 597 hours on.
        // Such a leap may cost the connection, so a reconnect is awaited, and three more seconds
        // let the news of the new hour arrive.
        clock.Pass(static_cast<uint64_t>(hours) * 3600'000);
        AwaitReconnect();
        Wait(3);
    }
    // Past the client's own checks.
    template <class Request, class... Fields>
    bool Demand(const Request& request, const Fields&... fields) {
        // Ask() goes round ShopSystem, so the refusal has to come from the servers.
        return Ask(request, fields...) && Settle();
    }
    static int Potions() { return GetUser()->GetBags().GetItemCount(kPotion); }
    static int Diamonds() { return GetUser()->data.diamonds; }
    static const CShopContainer::LoginOffer& Offer() { return GetUser()->GetShops().loginOffer; }
};

TEST_F(ShopOffersOnlineTest, APackageIsSoldUpToItsLimitsUntilTheNextDay) {
    ASSERT_TRUE(Enter());
    const int potions = Potions();
    const int diamonds = Diamonds();
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(ShopSystem()->OnBuyPackage(kPotions), kBuyAllowed);
        ASSERT_TRUE(Settle());
    }
    EXPECT_EQ(ShopSystem()->OnBuyPackage(kPotions), kBuyLimitReached);
    // The client has just refused by itself; now the servers must too, with a box and without
    // taking diamonds. Two potions at 20 make the 40 below.
    ASSERT_TRUE(Demand(c2s_shop::kBuyPackage, kPotions));
    EXPECT_EQ(BoxText(), LanStringFind("UI_BUY_LIMIT"));
    EXPECT_EQ(Potions(), potions + 2);
    EXPECT_EQ(Diamonds(), diamonds - 40);

    ASSERT_EQ(ShopSystem()->OnBuyPackage(kScale), kBuyAllowed);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(ShopSystem()->OnBuyPackage(kScale), kBuySoldOut);
    ASSERT_TRUE(LogInAgain());
    // The stock shared by the buyers and the player's own count both survive the restart.
    EXPECT_EQ(ShopSystem()->OnBuyPackage(kScale), kBuySoldOut);
    EXPECT_EQ(ShopSystem()->OnBuyPackage(kPotions), kBuyLimitReached);

    PassHours(16);  // it is four o'clock
    ShopSystem()->OnRefreshPackage();
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(ShopSystem()->GetPackageInfo().IsClosed());
    // The next full hour: at 4:00:03 the division gives 4, and so 14400 + 3600 = 18000, which is
    // five o'clock.
    EXPECT_EQ(ShopSystem()->GetPackageInfo().startTime, GetServerTime() / 3600 * 3600 + 3600);
    PassHours(1);
    // The new day has reset both limits. With the two potions of the first day, this one makes
    // three.
    for (const uint32_t package : {kPotions, kScale}) {
        EXPECT_EQ(ShopSystem()->OnBuyPackage(package), kBuyAllowed) << package;
        ASSERT_TRUE(Settle());
    }
    EXPECT_EQ(Potions(), potions + 3);
}

TEST_F(ShopOffersOnlineTest, TheOfferOfTheDayIsSoldOnce) {
    ASSERT_TRUE(Enter());
    // A copy, because Offer() refers to the container, whose offer is replaced when the day
    // changes.
    const CShopContainer::LoginOffer first = Offer();
    const int owned = GetUser()->GetBags().GetItemCount(first.itemId);
    const int diamonds = Diamonds();
    ASSERT_TRUE(ShopSystem()->OnLoginShop() && Settle());
    // Reads the current state at each call and compares it with the start, so a second sale would
    // show in the items and in the diamonds.
    const auto isBoughtOnce = [&] {
        return Offer().IsBought() && GetUser()->GetBags().GetItemCount(first.itemId) == owned + first.count &&
               Diamonds() == diamonds - first.FullPrice();
    };
    EXPECT_TRUE(isBoughtOnce());
    ASSERT_TRUE(Demand(c2s_shop::kLoginShop));
    EXPECT_TRUE(isBoughtOnce());
    // The repeated request is tried on the same connection, after a reconnect and after a restart,
    // since each could have lost the mark of the sale.
    ASSERT_TRUE(DropConnection() && AwaitReconnect() && Demand(c2s_shop::kLoginShop));
    EXPECT_TRUE(isBoughtOnce());
    ASSERT_TRUE(LogInAgain() && Demand(c2s_shop::kLoginShop));
    EXPECT_TRUE(isBoughtOnce());

    PassHours(16);
    EXPECT_TRUE(Offer().IsOpen());
    EXPECT_NE(Offer().itemId, first.itemId);
    EXPECT_FALSE(ShopSystem()->OnLoginShop());  // it arrives while the shop is closed
}

TEST_F(ShopOffersOnlineTest, TheFundIsBoughtOnceAndPaysOnce) {
    ASSERT_TRUE(Enter());
    ShopSystem()->Send_OpenGrowth();
    ASSERT_TRUE(Settle());
    const uint32_t buyers = ShopSystem()->GetGrowthBuyers();
    const int diamonds = Diamonds();
    // Before the fund is bought, its payment must bring nothing.
    ASSERT_TRUE(Demand(c2s_shop::kGetGrowth, kFirstPayment));
    EXPECT_EQ(Diamonds(), diamonds);

    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Demand(c2s_shop::kBuyGrowth));
    EXPECT_EQ(Diamonds(), diamonds - 1000);
    EXPECT_EQ(ShopSystem()->GetGrowthBuyers(), buyers + 1);
    ASSERT_TRUE(ShopSystem()->Send_GetGrowth(kFirstPayment) && Settle());
    ASSERT_TRUE(Demand(c2s_shop::kGetGrowth, kFirstPayment));
    // The fund costs 1000 and the first payment returns 300, which leaves 700 missing. The
    // repeated requests for either change nothing.
    EXPECT_EQ(Diamonds(), diamonds - 700);

    ASSERT_TRUE(LogInAgain());
    // After the new login the client itself knows that the payment has been taken.
    EXPECT_FALSE(ShopSystem()->Send_GetGrowth(kFirstPayment));
    ShopSystem()->Send_OpenGrowth();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(ShopSystem()->GetGrowthBuyers(), buyers + 1);
}

}  // namespace
