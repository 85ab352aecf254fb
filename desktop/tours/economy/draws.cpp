// The draws, the golden hand and the wheel of diamonds.

#include "client/ui/hud/value_bar.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"
#include "engine/scrolling/scroll_view.h"

namespace desktop {
namespace {

// Draws prizes first as a new player and later as a VIP, and in between uses the golden hand and
// the wheel. A draw shows its heroes one by one before the list of prizes: SeeHero handles one
// that is sure to come, then TakePrizes handles those that come by chance and closes the list.
// Counts and balances are read before an action and compared after it.
const Target kDraws = Window(kFuncLottery);
// The three kinds of draw are told apart only by the order of their scroll views in the window, so
// a view added before them would shift all three.
const Target kGold = kDraws.Kind<engine::ScrollView>().Nth(0);
const Target kDiamonds = kDraws.Kind<engine::ScrollView>().Nth(1);
const Target kRoyal = kDraws.Kind<engine::ScrollView>().Nth(2);
const Target kPrizes = Window(kFuncLotteryResult);
const Target kHand = Window(kFuncGoldenHand);
const Target kWheel = Window(kFuncRechargeLottery);
const Target kHeroReveal = Screen().Picture("reveal_ribbon.png");

// Each hero is presented before the prize lies there.
void SeeHero(Tour& tour, const std::string& picture) {
    tour.Expect(kHeroReveal, 30s);
    tour.Expect("BUTTON_OK");
    tour.Wait(2s);  // its button wakes last
    tour.Picture(picture);
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(kHeroReveal);
}

void TakePrizes(Tour& tour, const std::string& picture) {
    const Target all = kPrizes.Text("ItemBox_2_Label_251");
    const auto isShown = [&] { return all.Find() || kHeroReveal.Find(); };  // another hero, by chance
    // Ends as soon as the list of prizes is there. If two more heroes come, the loop confirms the
    // first, waits, finds the second, confirms it, and then finds the list; with no hero it taps
    // nothing. The wait lets one hero go before the next look.
    for (tour.Expect("a prize", isShown); !all.Find(); tour.Expect("a prize", isShown)) {
        tour.Tap("BUTTON_OK");
        tour.Wait(2s);
    }
    tour.Picture(picture);
    tour.Tap(kPrizes.Text("BUTTON_OK"));
    tour.ExpectNo(kPrizes);
    tour.ExpectSameOnServers();
}

}  // namespace

void DrawForFree(Tour& tour) {
    tour.TapBuilding(kFuncLottery);
    tour.Picture("draws");
    tour.Tap(kGold.Text("ITEM_BOX_LOOK"));
    tour.Picture("gold-draws");
    tour.Tap(kGold.Text("ITEM_BOX_ONE"));
    tour.Expect(kPrizes);
    tour.Glimpse("chest-opens");
    TakePrizes(tour, "gold-prize");
    tour.Expect(kGold.Text("ITEM_BOX_COUNT_TIME"));
    tour.Picture("gold-countdown");

    // Counted after the gold draw, so that a hero from there could not pass for the one promised
    // here. With 3 heroes now, there must be exactly 4 afterwards.
    const int heroes = tour.User().GetHeroes().GetHeroCount();
    tour.Tap(kDiamonds.Text("ITEM_BOX_LOOK"));
    tour.Tap(kDiamonds.Text("ITEM_BOX_ONE"));
    SeeHero(tour, "first-hero");
    TakePrizes(tour, "diamond-prize");
    tour.Expect("the first free draw brings a hero",
                [&] { return tour.User().GetHeroes().GetHeroCount() == heroes + 1; });
    tour.Picture("no-more-free-draws");
    tour.Tap(kDraws.Picture("button_18.png"));
    tour.ExpectNo(kDraws);
    tour.Picture("treasury-without-mark");
}

void UseTheHandSeveralTimes(Tour& tour) {
    // Only a gain is checked and not its size.
    const int gold = tour.User().data.money;
    tour.Tap(Screen().Kind<CValueBar>().Nth(0));
    tour.Picture("golden-hand");
    tour.Tap(kHand.Text("Golden_Label_18"));
    tour.Picture("several-hands");
    tour.Tap("Golden_Label_15");
    tour.Expect(kHand.Text("UI_GOLDHAND_RESULTS"));
    tour.Glimpse("hand-gives");
    tour.Wait(2s);  // it hears nothing while it counts
    tour.Picture("hand-has-given");
    tour.Expect("he has more gold", [&] { return tour.User().data.money > gold; });
    tour.ExpectSameOnServers();
    tour.Tap(kHand.Text("BUTTON_CANCEL"));
    tour.ExpectNo(kHand);
}

void SpinTheWheel(Tour& tour) {
    const int diamonds = tour.User().data.diamonds;
    tour.TapMenu(kFuncRechargeLottery);
    tour.Picture("wheel");
    tour.Tap(kWheel.Text("RECHARGE_RETURN_ONE"));
    // The balance must end above where it began, so the spin has to give more than it costs.
    tour.Expect("the spin pays", [&] { return tour.User().data.diamonds > diamonds; });
    tour.Glimpse("wheel-turns");
    tour.Wait(2s);
    tour.Picture("one-spin");
    tour.Tap(kWheel.Text("RECHARGE_RETURN_TEN"));
    // One single spin and ten more make 11. This is a total over the player's life, so it holds
    // only for one who has never used the wheel before.
    tour.Expect("all are made", [&] { return tour.User().rechargeReturn.spins == 11; });
    tour.Wait(6s);
    tour.Picture("ten-spins");
    tour.ExpectSameOnServers();
    tour.Tap(kWheel.Picture("button_23.png"));
    tour.ExpectNo(kWheel);
}

void DrawAsVip(Tour& tour) {
    tour.TapBuilding(kFuncLottery);
    tour.Picture("vip-draws");
    tour.Tap(kRoyal.Text("ITEM_BOX_LOOK"));
    tour.Picture("royal-draw");
    tour.Tap(kRoyal.Text("ITEM_BOX_ONE"));
    SeeHero(tour, "royal-hero");
    TakePrizes(tour, "royal-prizes");

    tour.Tap(kDiamonds.Text("ITEM_BOX_LOOK"));
    tour.Tap(kDiamonds.Text("ITEM_BOX_TEN"));
    // One hero among the ten is expected for certain. Any further ones are left to TakePrizes.
    SeeHero(tour, "hero-of-ten");
    TakePrizes(tour, "ten-prizes");
    tour.Tap(kDraws.Picture("button_18.png"));
    tour.ExpectNo(kDraws);
}

}  // namespace desktop
