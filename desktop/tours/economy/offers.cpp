// What is sold for diamonds beside the shops: the growth fund, the gift packages and the offer of the day.

#include "common/model/user/user.h"
#include "common/systems/shop/shop_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

// Buys the growth fund, two kinds of gift package and the offer of the day. The steps open their
// own windows, except for the offer of the day, whose shop must be open beforehand. Where a sum is
// checked, the balance is read first and the exact difference is expected.
const Target kFund = Window(kFuncGrowthFund);
const Target kPackages = Window(kFuncPackages);
const Target kLoginShop = Window(kFuncLoginShop);
const Target kBuyPotions = kPackages.Text("UI_PACKAGE_BUY").Nth(0);

int Diamonds(Tour& tour) {
    return tour.User().data.diamonds;
}

}  // namespace

void BuyTheGrowthFund(Tour& tour) {
    tour.TapMenu(kFuncGrowthFund);
    tour.Picture("fund");
    tour.Tap("UI_GROW_BUY_FUND");
    tour.Expect("UI_GROW_BUY");
    tour.Picture("fund-price");
    tour.Tap("BUTTON_OK");
    tour.Expect("UI_GROW_BOUGHT");
    tour.Picture("fund-bought");

    // Read after the fund is paid for, so its price does not enter the sum: 1000 diamonds here
    // must become 1300.
    const int diamonds = Diamonds(tour);
    tour.Tap(kFund.Text("UI_GROW_GET").Nth(0));
    tour.Expect("the fund pays for level 10", [&] { return Diamonds(tour) == diamonds + 300; });
    tour.Expect(kFund.Text("UI_GROW_TAKEN"));
    tour.Tap("UI_GROW_TAB_ALL");
    tour.Picture("fund-of-all");
    tour.ExpectSameOnServers();
    tour.Tap(kFund.Picture("button_23.png"));
    tour.ExpectNo(kFund);
}

void BuyPackages(Tour& tour) {
    const int diamonds = Diamonds(tour);
    tour.TapMenu(kFuncPackages);
    tour.Picture("packages");
    tour.Hold(kPackages.Picture("item_2005.png"));
    tour.Picture("package-tip");
    tour.Lift();
    // The balance was read before the first purchase, so the cost adds up: from 500 the player has
    // 480 after one and 460 after two.
    for (int bought = 1; bought <= 2; ++bought) {
        tour.Tap(kBuyPotions);
        tour.Expect("he has paid", [&] { return Diamonds(tour) == diamonds - 20 * bought; });
        // The message of success must be gone before the next tap.
        tour.ExpectNo("UI_BUY_SUCCESS");
    }
    // Two are allowed, so the third attempt brings the notice of the limit instead of a purchase.
    tour.Tap(kBuyPotions);
    tour.Expect("UI_BUY_LIMIT");
    tour.Picture("package-limit");
    tour.Tap("BUTTON_OK");
    tour.Tap(kPackages.Text("UI_PACKAGE_BUY").Nth(3));
    tour.Expect(kPackages.Picture("decorate_85.png"));
    tour.Picture("package-sold-out");
    tour.ExpectSameOnServers();
    tour.Tap(kPackages.Picture("button_23.png"));
    tour.ExpectNo(kPackages);
}

// Does not open the shop itself; it continues from the login that shows it.
void BuyTheOfferOfTheDay(Tour& tour) {
    tour.Picture("offer-of-the-day");
    tour.Tap(kLoginShop.Picture("font_337.png"));
    tour.Expect("he has bought it", [&] { return tour.User().GetShops().loginOffer.IsBought(); });
    tour.Picture("offer-bought");
    tour.ExpectSameOnServers();
    tour.Tap(kLoginShop.Picture("button_23.png"));
    tour.ExpectNo(kLoginShop);
}

}  // namespace desktop
