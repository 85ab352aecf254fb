// The court: homage, the banquet, donations up to the highest post, its pay and its decrees.

#include "client/systems/camp_war_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "desktop/tours/camp_war/steps.h"

namespace desktop {
namespace {

const Target kMap = Window(kFuncCampWar);
const Target kClose = kMap.Picture("button_23.png");
const Target kWorship = kMap.Text("CAMP_WAR_TIP_102");
const Target kEat = kMap.Text("CAMP_WAR_TIP_110");
// The gifts have buttons with the same text and differ only by their place: index 1 is the second,
// index 2 the third.
const Target kGiveChest = kMap.Text("CAMP_WAR_TIP_123").Nth(1);
const Target kGiveDiamonds = kMap.Text("CAMP_WAR_TIP_123").Nth(2);
const Target kProclaim = kMap.Text("CAMP_WAR_TIP_125");

int Post() {
    return CampWarSystem()->GetRecord().post;
}

// Takes just the bonus part of one attribute of the first hero, so that a gain from the post
// stands out from his own value.
int Strength(Tour& tour) {
    return tour.User().GetHeroes().GetHero(0)->data[kAttrPhyA].additions;
}

// One whole donation: the first confirmation pays, the second closes the thanks. The merit is
// noted beforehand and must have grown, and no message is left open, so the method can be called
// in a loop.
void Give(Tour& tour, const Target& button) {
    const int feats = tour.User().campWar.feats;
    tour.Tap(button);
    tour.Tap("BUTTON_OK");
    tour.Expect("his merit has grown", [&] { return tour.User().campWar.feats > feats; });
    tour.Expect("CAMPWARE_DONATE_SUCESS");
    tour.Tap("BUTTON_OK");
}

void EatAndDrink(Tour& tour) {
    tour.Tap("CAMP_COURT_BANQUET");
    tour.Picture("banquet");
    const int stamina = tour.User().stamina.points;
    tour.Tap(kEat);
    tour.Expect("he is refreshed", [&] { return tour.User().stamina.points > stamina; });
    // The first meal is already chosen when the page opens; the second has to be picked by its
    // picture.
    tour.Tap(kMap.Picture("camp_meal_4.png"));
    tour.Tap(kEat);
    // Index 1 is the second meal, and a day other than 0 means that it has been eaten.
    tour.Expect("he has had both", [] { return CampWarSystem()->GetRecord().banquetDays[1] != 0; });
    tour.Picture("banquet-eaten");
}

}  // namespace

// Starts from the open map and returns to it. The pages for homage, banquet and donations are
// visited in one stay.
void VisitTheCourt(Tour& tour) {
    tour.Tap(kMap.Text("camp_war_court"));
    tour.Expect(kWorship);
    tour.Picture("court");
    tour.Tap(kWorship);
    tour.Expect("CAMPWARE_WORSHIP_SUCESS");
    tour.Picture("homage");
    tour.Tap("BUTTON_OK");

    EatAndDrink(tour);

    tour.Tap("CAMP_COURT_EXCHEQUER");
    tour.Picture("exchequer");
    // Gives until the day's limit from the settings is reached: with a limit of 3 and one gift
    // already made, two more follow. It ends because each donation raises the count.
    while (CampWarSystem()->GetRecord().donations < CampWarSystem()->GetSettings().donationsPerDay) {
        Give(tour, kGiveChest);
    }
    tour.Picture("gold-given");
    tour.Tap(kClose);
    // Every panel of the map closes with this picture, so its absence means that the map lies open
    // again.
    tour.ExpectNo(kClose);
    tour.ExpectSameOnServers();
}

void CollectHisPay(Tour& tour) {
    tour.Tap(kMap.Text("camp_war_posts"));
    tour.Picture("pay-due");
    tour.Tap("CAMP_WAR_TIP_84");
    tour.Expect("CAMP_WAR_TIP_42");
    tour.Tap("BUTTON_OK");
    tour.Picture("paid");
    tour.Tap(kMap.Text("CAMP_WAR_TIP_92"));
    tour.Picture("posts");
    // Two panels lie on each other, the list of posts above that of the pay, so closing takes two
    // taps.
    tour.Tap(kClose);
    tour.Tap(kClose);
    tour.ExpectNo(kClose);
    tour.ExpectSameOnServers();
}

// Gold has been given up to the day's limit in VisitTheCourt, so the way up is paid with diamonds.
void RiseToTheTop(Tour& tour) {
    tour.Tap(kMap.Text("camp_war_court"));
    tour.Tap("CAMP_COURT_EXCHEQUER");
    // Noted while his post is still below the highest. If he already held it, no donation would
    // follow and the strength would not grow.
    const int strength = Strength(tour);
    while (Post() != kCampPostHead) Give(tour, kGiveDiamonds);
    tour.Expect("his heroes are stronger by his post", [&] { return Strength(tour) > strength; });
    tour.Tap("CAMP_COURT_WORSHIP");
    tour.Picture("sovereign");

    tour.Tap("CAMP_COURT_SKILLS");
    tour.Tap(kMap.Picture("camp_skill_3.png"));
    tour.Picture("decrees");
    tour.Tap(kProclaim);
    tour.Picture("call-to-arms");
    tour.Tap("BUTTON_OK");
    tour.Expect("CAMPWARE_SKILL_SUCCESS");
    // Closed before the second decree, which waits for the same text and would otherwise be
    // satisfied by this old message.
    tour.Tap("BUTTON_OK");

    // This truce is needed again at the end of the tour: JoinAnotherCamp looks for the protected
    // city from the other side.
    tour.Tap(kMap.Picture("camp_skill_4.png"));
    tour.Tap(kProclaim);
    tour.Picture("truce-for-which-city");
    tour.Tap(kProclaim.Nth(1));  // the city behind the capital
    tour.Expect("CAMPWARE_SKILL_SUCCESS");
    tour.Tap("BUTTON_OK");
    tour.Picture("decrees-cooling");
    tour.Tap(kClose);
    tour.ExpectNo(kClose);
    tour.ExpectSameOnServers();
    tour.Picture("camp-in-arms");

    tour.Tap(kMap.Text("CAMP_WAR_TIP_59"));
    tour.Picture("events");
    tour.Tap(kClose);
    tour.ExpectNo(kClose);
}

}  // namespace desktop
