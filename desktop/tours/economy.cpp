// A new player's days: gifts, tasks, shops, draws and mail.

#include "desktop/tours/economy/steps.h"

#include "desktop/touring/tour.h"

namespace desktop {
namespace {

// Leads one new player through his first day, a return an hour later and the day after. The order
// matters: the friend's id is fetched first for BindAFriend, and the purchases raise the VIP level
// before the later draws.
void Play(Tour& tour) {
    tour.BeginInCity("King's Meadow");
    const uint64_t friendId = FriendOfTheWelcome(tour);
    ReadTheMail(tour);
    TakeTheFirstGifts(tour);
    DrawForFree(tour);
    UseGiftCodes(tour);
    DoTasks(tour);
    BuyAndSell(tour);
    BuyAMonthCard(tour);
    BuyAVipPack(tour);
    UseTheHandSeveralTimes(tour);
    BuyManyDiamonds(tour);
    BuyTheGrowthFund(tour);
    VisitTheMerchant(tour);
    SpinTheWheel(tour);
    DrawAsVip(tour);
    BuyPackages(tour);
    TakePartInActivities(tour);
    ReadTheRankings(tour);
    BindAFriend(tour, friendId);
    ChangeTheSettings(tour);

    // BuyTheOfferOfTheDay expects the login shop to be open already, so the return has to end
    // there.
    tour.Quit();
    tour.Skip(1h);
    tour.ComeBackToLoginShop();
    BuyTheOfferOfTheDay(tour);
    BuyTheAbsencesExperience(tour);

    tour.Skip(24h);
    TakeTheNextDaysGifts(tour);
    BeginANewDaysTasks(tour);
}

const RegisterTour registration("economy", Play);

}  // namespace
}  // namespace desktop
