/*
 * Tests the shops against the local server: opening them, buying, being refused, refreshing for
 * diamonds and the change of goods from day to day. Most tests read the client's copy of the goods
 * through Goods and Tickets, and some falsify that copy to see whether the server's answer puts it
 * right. Settle comes between a request and the checks that depend on its answer. The clock is
 * moved by hand for whatever depends on the hour.
 */
#include "common/protocol/shop.h"
#include "client/systems/shop_client.h"
#include "client/ui/shop/buy_item.h"
#include "common/model/item/bags.h"
#include "common/systems/item/item_system.h"
#include "tests/client/ui/hub_test.h"

namespace {

using localserver::Gift;

constexpr uint32_t kTicket = 2101;

class ShopTest : public HubTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(HubTest::SetUp());
        ASSERT_TRUE(servers.Give(kRole, Gift::kExp, 1000) && Settle());
        Wait(2);                            // the player can enter the general shop now, and asks for its goods
        ASSERT_TRUE(TapText("BUTTON_OK"));  // to the new level
    }

    static CShop& Goods(EShop shop) { return *GetUser()->GetShops().GetShop(shop); }
    // Gives a reference into the live goods, so a test can change the offer. An answer may replace
    // the entries, so call this again after one instead of keeping the reference.
    static SShopInfo& Tickets() {
        for (SShopInfo& offer : Goods(kGeneralShop).entries) {
            if (offer.itemId == kTicket) return offer;
        }
        ADD_FAILURE() << "no tickets";
        // The failure is already recorded, and the first offer only gives the caller something to
        // refer to. The shop must have at least one entry.
        return Goods(kGeneralShop).entries.front();
    }
    static int Owned() { return GetUser()->GetBags().GetItemCount(kTicket); }
    bool TapTickets() { return TapText(ItemSystem_Shared()->GetItemBaseClass(kTicket)->name); }
};

TEST_F(ShopTest, EveryShopOpensByItsId) {
    for (const auto& [id, title] : {std::pair{kFuncShop, "SHOP_TITLE_GENERAL"},
                                    {kFuncMerchant, "SHOP_TITLE_MERCHANT"},
                                    {kFuncTowerShop, "SHOP_TITLE_TOWER"},
                                    {kFuncDuelShop, "SHOP_TITLE_DUEL"},
                                    {kFuncPveOrvikShop, "SHOP_TITLE_PVE_ORVIK"},
                                    {kFuncCampWarShop, "SHOP_TITLE_FEAT"}}) {
        ASSERT_TRUE(OpenWindow(id)) << title;
        Frame();
        EXPECT_TRUE(Shows(title)) << title;
        FindWindow(id)->CloseUI();
    }
}

TEST_F(ShopTest, ImpatientFingersPayOnce) {
    OpenWindow(kFuncShop);
    Pass(500);
    ASSERT_TRUE(TapText("UI_ITEM_SELL") && Settle());
    Pass(500);
    // Read after the sale has settled, so that its proceeds don't distort the comparison with the
    // price.
    const int money = GetUser()->data.money;
    const int tickets = Owned();
    const auto price = static_cast<int>(CGameSystemShop::PriceOf(Tickets(), kGeneralShop)->amount);
    ASSERT_TRUE(TapTickets() && TapText("UI_BUY"));
    // The second tap comes before any answer. Its result is ignored, since the button may already
    // be gone.
    TapText("UI_BUY");
    Settle();
    EXPECT_EQ(GetUser()->data.money, money - price);
    EXPECT_EQ(Owned(), tickets + Tickets().amount);
    EXPECT_TRUE(Tickets().sold);
    Pass(500);
    // An offer that is sold can still be tapped but no longer opens the window for buying.
    EXPECT_TRUE(TapTickets() && !FindWindow(kFuncBuyItem));
}

// The client has missed something: the server's refusal brings the real goods.
// The HUD shows no badges, and neither does the header of a shop that takes several currencies.
TEST_F(ShopTest, WhoPaysWithBadgesSeesHowManyThereAre) {
    constexpr uint32_t kSoldForBadges = 3106;
    Pass(500);
    // Changes only the client's copy, which is enough for a window that shows the purse.
    GetUser()->orvik.patches = 1234;
    for (const uint32_t item : {kTicket, kSoldForBadges}) {
        SShopInfo& offer = Goods(kGeneralShop).entries.front();
        // The same offer gets each item in turn while its entryId stays, so the item alone decides
        // whether the badges are shown.
        offer.itemId = item;
        ShowBuyItem(kGeneralShop, offer.entryId);
        Frame();
        const std::string purse = FormatText(LanStringFind("SHOP_PURSE"), LanStringFind("CURRENCY_ORVIK"), 1234);
        EXPECT_EQ(Shows(purse), item == kSoldForBadges);
        KeepPicture("offer-" + std::to_string(item));
        FindWindow(kFuncBuyItem)->CloseUI();
    }
}

TEST_F(ShopTest, ARefusalShowsWhatIsReallyOnOffer) {
    ASSERT_TRUE(ShopSystem()->OnBuyItem(kGeneralShop, Tickets().entryId) && Settle());
    const int money = GetUser()->data.money;
    // The client now takes the tickets for unsold while the server knows better, so the request
    // goes out and is refused.
    Tickets().sold = 0;
    EXPECT_TRUE(ShopSystem()->OnBuyItem(kGeneralShop, Tickets().entryId) && Settle());
    EXPECT_TRUE(Tickets().sold);
    EXPECT_EQ(GetUser()->data.money, money);
    // The refusal must also lift the mask, or the player could no longer touch anything.
    EXPECT_FALSE(IsMasked());
}

// The timer's request has the same answer, which may arrive during a purchase.
TEST_F(ShopTest, ARefreshForDiamondsIsUnderWayUntilItsOwnAnswer) {
    ASSERT_TRUE(servers.Give(kRole, Gift::kDiamonds, 500) && Settle());
    CAwaitedReplies& awaited = App()->Link().AwaitedReplies();
    // Requests sent inside the function count as the purchase, which HasPurchase reports until
    // their answer has come.
    awaited.Purchase([] { EXPECT_TRUE(ShopSystem()->OnDiaRefreshShop(kTowerShop)); });
    // Builds a refresh as the server would send it: the shop's number, then its goods. It is
    // handed straight to the shop system.
    std::string goods = Bytes(int32_t{kTowerShop}) + Written(FORM(Goods(kTowerShop).Serialize));
    qo_lib::QoPacket timers(goods.data(), static_cast<int>(goods.size()));
    timers.BeginRead();
    EXPECT_TRUE(ShopSystem()->ProcessCmd(s2c_shop::kRefresh, timers));
    // The refresh from the timer has the same command as the awaited answer but must not end the
    // purchase.
    EXPECT_TRUE(awaited.HasPurchase());
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(awaited.IsEmpty());
    // A day starts at 1, so one paid refresh makes 2. Counting the timer's packet as well would
    // show here.
    EXPECT_EQ(Goods(kTowerShop).diamondRefreshes, 2);

    const int diamonds = GetUser()->data.diamonds;
    awaited.Purchase([] { EXPECT_TRUE(ShopSystem()->OnDiaRefreshShop(kMerchantShop)); });  // the merchant isn't in town
    // A refusal has to end the wait too, and it must cost nothing.
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(awaited.IsEmpty());
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);
}

TEST_F(ShopTest, TheDaysBringNewGoodsWithoutEndlessQuestions) {
    const auto shop = static_cast<int16_t>(ShopSystem()->GetIndex());
    constexpr int kHour = 3600 * 1000;
    clock.Pass(10 * kHour);
    Wait(3);
    for (int day = 0; day < 3; ++day) {
        const uint32_t oldOffer = Goods(kTowerShop).entries.at(0).entryId;
        // A value that no new day would bring, so the 1 below proves that the count came anew with
        // the goods.
        Goods(kTowerShop).diamondRefreshes = 7;
        clock.Pass(24 * kHour);
        Wait(3);
        EXPECT_NE(Goods(kTowerShop).entries.at(0).entryId, oldOffer);
        EXPECT_EQ(Goods(kTowerShop).diamondRefreshes, 1);
        // Throws away the requests that belong to the change of day. Only those of the next quiet
        // seconds are examined.
        servers.TakeReceived(kRole);
        Wait(3);
        for (const std::string& request : servers.TakeReceived(kRole)) {
            // The first four bytes name the kind of message and the system, so any request to the
            // shop is recognised whatever it asks.
            EXPECT_NE(request.substr(0, 4), Bytes(kGameSystemMessage, shop));
        }
    }
}

TEST_F(ShopTest, AtMidnightTomorrowBecomesToday) {
    constexpr uint64_t kHour = 3600 * 1000;
    const auto says = [](const char* day) {
        return Shows(LanStringFind("SHOP_AUTO_REFRESH") + FormatText(LanStringFind(day), 21));
    };
    OpenWindow(kFuncTowerShop);
    clock.Pass(10 * kHour);  // 22 o'clock
    Wait(2);
    EXPECT_TRUE(says("SHOP_TOMORROW_TIME"));
    // From 22 o'clock two more hours reach midnight. The next refresh at 21 o'clock stays the
    // same, but its day is now called today.
    clock.Pass(2 * kHour);
    Wait(2);
    EXPECT_TRUE(says("SHOP_TODAY_TIME"));
}

}  // namespace
