// The shops: the player sells junk, buys goods, and refreshes them for diamonds.

#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/systems/shop/shop_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

// Sells the junk, buys tickets, refreshes the goods and looks in on the merchant. The player's
// bags and the shop's entries tell whether each deal went through, while the windows show what he
// sees of it.
const Target kShop = Window(kFuncShop);
const Target kCounter = Window(kFuncBuyItem);

}  // namespace

void BuyAndSell(Tour& tour) {
    constexpr int kTickets = 2101;
    constexpr int kJunk = 4008;
    const Target offer = kShop.Text(ItemSystem_Shared()->GetItemBaseClass(kTickets)->name);
    // A reference to the player's own shop and not a copy, so the check after the refresh sees the
    // new entries.
    const CShop& shop = *tour.User().GetShops().GetShop(kGeneralShop);
    const auto owned = [&](int itemId) { return tour.User().GetBags().GetItemCount(itemId); };

    tour.TapBuilding(kFuncShop);
    tour.Picture("junk");
    // The junk is offered for sale on entering, before the goods can be reached.
    tour.Tap("UI_ITEM_SELL");
    tour.Expect("the junk is sold", [&] { return owned(kJunk) == 0; });
    tour.Picture("shop");

    const int tickets = owned(kTickets);
    tour.Tap(offer);
    tour.Picture("offer");
    tour.Tap(kCounter.Text("UI_BUY"));
    tour.Expect("he has bought tickets", [&] { return owned(kTickets) > tickets; });
    tour.ExpectNo(kCounter);
    tour.Picture("sold");
    // An offer that is sold out no longer opens the counter.
    tour.Tap(offer);
    tour.ExpectNo(kCounter);

    // Kept by value, since the refresh replaces the entries.
    const uint32_t firstOffer = shop.entries.front().entryId;
    tour.Tap("UI_SHOP_RESET");
    tour.Picture("refresh");
    tour.Tap("BUTTON_OK");
    tour.Expect("there are new goods", [&] { return shop.entries.front().entryId != firstOffer; });
    tour.Picture("new-goods");
    tour.ExpectSameOnServers();
    tour.Tap(kShop.Picture("button_18.png"));
}

// Comes after BuyManyDiamonds in the tour, where the merchant has come to stay.
void VisitTheMerchant(Tour& tour) {
    tour.TapBuilding(kFuncMerchant);
    tour.Expect("SHOP_TITLE_MERCHANT");
    tour.Picture("merchant");
    tour.Tap(Window(kFuncMerchant).Picture("button_18.png"));
}

}  // namespace desktop
