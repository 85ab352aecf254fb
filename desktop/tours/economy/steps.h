#pragma once

#include <cstdint>

namespace desktop {

class Tour;

// The steps of the tour "economy", in the order of their story. Each begins and ends in the city, and continues with
// what the previous ones have left.
uint64_t FriendOfTheWelcome(Tour& tour);  // the friend's id; call it before that mail is deleted
void ReadTheMail(Tour& tour);
void TakeTheFirstGifts(Tour& tour);
void DrawForFree(Tour& tour);
void UseGiftCodes(Tour& tour);
void DoTasks(Tour& tour);
void BuyAndSell(Tour& tour);
void BeginANewDaysTasks(Tour& tour);
void UseTheHandSeveralTimes(Tour& tour);
void SpinTheWheel(Tour& tour);
void DrawAsVip(Tour& tour);
void TakePartInActivities(Tour& tour);
void ReadTheRankings(Tour& tour);
void BindAFriend(Tour& tour, uint64_t friendId);
void BuyAMonthCard(Tour& tour);
void BuyAVipPack(Tour& tour);
void BuyManyDiamonds(Tour& tour);
void VisitTheMerchant(Tour& tour);
void ChangeTheSettings(Tour& tour);
void BuyTheGrowthFund(Tour& tour);
void BuyPackages(Tour& tour);
void BuyTheOfferOfTheDay(Tour& tour);  // after Tour::ComeBackToLoginShop
void BuyTheAbsencesExperience(Tour& tour);
void TakeTheNextDaysGifts(Tour& tour);

}  // namespace desktop
