// The mines: heroes go to work, the mine of another is plundered, and a visitor is looked up.

#include "client/scene/battle/map_client.h"
#include "client/ui/framework/grid_list.h"
#include "common/model/user/user.h"
#include "common/systems/mining/mining_system.h"
#include "common/systems/mining/user_mining.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"

namespace desktop {
namespace {

// Sends heroes to work in a mine, changes them, raids the mines of others until a raid has to be
// bought, and finally collects the yield. The hall stays open between most parts, and its pages
// decide what can be tapped: Search turns to the last page, ReadOfARaid back to the first. A raid
// runs through Search, Attack and Fight, and Collect follows only when something has been won. The
// plunder in the user's mining data links these helpers.
const Target kHall = Window(kFuncMining);
const Target kLineUp = Window(kFuncLineUp);
const Target kFormerPage = kHall.Tag(20);
// Being at namespace scope, the list keeps its array alive for the whole program.
const std::initializer_list<const char*> kBestHeroes = {"head101.png", "head102.png", "head103.png", "head104.png",
                                                        "head105.png"};
const Target kNextPage = kHall.Tag(22);

// The same tag is tapped for each hero, so the number of taps is the number taken out: 1 leaves
// the rest of the team, kLineUpSize empties a full one.
void Dismiss(Tour& tour, int heroes) {
    for (; heroes > 0; --heroes) tour.Tap(kLineUp.Tag(101));
}

// The search is limited to the grid of heroes to choose from, as the same head may also be shown
// elsewhere in the window.
void Choose(Tour& tour, std::initializer_list<const char*> heads) {
    for (const char* head : heads) tour.Tap(kLineUp.Kind<CGridList>().Picture(head));
}

void OpenMine(Tour& tour) {
    tour.TapBuilding(kFuncMining);
    tour.Picture("mines");
    tour.Tap("mining_back_11");
    tour.Picture("mining-rules");
    // A point in the middle near the top edge, given in fractions: on a screen of 1000 by 600 it
    // is 500, 30. The tap closes the rules.
    tour.Tap(Screen().At({0.5f, 0.05f}));
    tour.Tap("UI_MINING_ZHANLIN");
    tour.Picture("mining-kind");
    tour.Tap("mining_choose1_46");
    tour.Picture("mining-time");
    tour.Tap(Screen().Picture("mining_hours_1.png"));
    // The offered team is emptied first, so that only the two named heroes go to work and the best
    // ones stay free for the raids.
    Dismiss(tour, kLineUpSize);
    Choose(tour, {"head106.png", "head107.png"});
    tour.Picture("miners-chosen");
    tour.Tap("UI_MINING_SEND");
    tour.ExpectNo(kLineUp);
    tour.Expect("UI_MINING_ZHAN");
    tour.Picture("mine-open");
}

void ChangeHeroes(Tour& tour) {
    tour.Tap(kHall.Picture("ui_46.png"));
    tour.Picture("miners");
    tour.Tap(kHall.Picture("decorate_255.png"));
    Dismiss(tour, 1);
    Choose(tour, {"head108.png"});
    tour.Picture("other-miners");
    tour.Tap("UI_MINING_SEND");
    tour.ExpectNo(kLineUp);
    // Coming back and opening the hall again makes the new miner's head come from what was kept
    // and not from the window just used.
    tour.ComeBack();
    tour.TapBuilding(kFuncMining);
    tour.Tap(kHall.Picture("ui_46.png"));
    tour.Expect(kHall.Picture("head108.png"));
    tour.Picture("miners-later");
    tour.Tap(kHall.Picture("decorate_255.png"));
    tour.Tap(kLineUp.Picture("button_18.png"));
}

void Search(Tour& tour, bool isFirst = false) {
    while (kNextPage.Find()) tour.Tap(kNextPage);
    // Remembered before the tap, as the old target may still be there for a while. With 12 before,
    // neither 12 nor 0 counts as found, but 15 does.
    const uint32_t former = tour.User().GetMining().plunder.targetId;
    tour.Tap(kHall.Text("UI_MINING_SERACH"));
    tour.Wait(1s);
    if (isFirst) tour.Glimpse("searching");
    tour.Expect("another mine has been found", [&] {
        const uint32_t found = tour.User().GetMining().plunder.targetId;
        return found != 0 && found != former;
    });
}

// The picture depends on what the found mine yields, so this must be asked after Search and not
// kept for the next mine.
Target Cart(Tour& tour) {  // a tap on it shows the mine's guards
    const bool isGold = tour.User().GetMining().plunder.mine.kind == CGsMiningInfoOne::kGold;
    return kHall.Picture(isGold ? "ui_46.png" : "ui_47.png");
}

void Attack(Tour& tour) {
    tour.Tap(Cart(tour));
    tour.Tap(kHall.Picture("rival_fight.png"));
    tour.Expect(kLineUp);
}

// There must be a reward waiting. It counts as taken when the user's data no longer holds it.
void Collect(Tour& tour) {
    tour.Tap(kHall.Picture("decorate_239.png"));
    tour.Expect("he has what he has won", [&] { return tour.User().GetMining().plunder.reward.IsEmpty(); });
    tour.Expect(kHall.Picture("decorate_228.png"));
}

// The flag doesn't influence the battle; it only adds the check and the picture of the points. The
// fight itself may last up to 240 seconds.
void Fight(Tour& tour, bool wins = false) {
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the battle has begun", [] { return MapSystem()->GetCurMap() != nullptr; });
    tour.Expect(
        "the fight is over", [] { return MapSystem()->GetCurMap()->settled; }, 240s);
    if (wins) tour.Expect("END_POINTS");
    if (wins) tour.Picture("plunder-result");
    tour.Tap("END_BUTTON_LEAVE");
    tour.Expect(kHall);
}

// A single hero goes first, and the same mine is then attacked again without a new search, so the
// pictures can show what the first fight has left. The second fight has to be won, since Collect
// waits for its reward to be taken.
void Plunder(Tour& tour) {
    Search(tour, true);
    tour.Picture("mine-found");
    Attack(tour);
    Dismiss(tour, kLineUpSize);
    Choose(tour, {"head115.png"});
    Fight(tour);
    tour.Tap(Cart(tour));
    tour.Picture("wounded-guards");
    tour.Tap(kHall.Picture("rival_fight.png"));
    tour.Tap(kLineUp.Text("Lineup_front"));
    tour.Picture("one-has-fallen");
    Fight(tour, true);
    tour.Picture("plunder-won");
    Collect(tour);
    tour.ExpectSameOnServers();
}

// The player's best heroes raid mines until the day's raids are used up.
void BuyAPlunder(Tour& tour) {
    // Counted afresh at each call: with 2 raids left the loop runs twice and ends at 0.
    const auto plundersLeft = [&] { return CGsMiningMgr::GetPlundersLeft(tour.User()); };
    while (plundersLeft() > 0) {
        Search(tour);
        Attack(tour);
        Choose(tour, kBestHeroes);
        Fight(tour);
        // A target of 0 after the fight means that this mine is done with and its reward can be
        // collected. Otherwise the next search replaces it.
        if (tour.User().GetMining().plunder.targetId == 0) Collect(tour);
    }
    Search(tour);
    // With no raids left, this tap brings the offer to buy one; after the purchase the same tap
    // shows the guards.
    tour.Tap(Cart(tour));
    tour.Picture("plunder-for-diamonds");
    tour.Tap("BUTTON_OK");
    tour.Expect("a plunder has been bought", [&] { return plundersLeft() > 0; });
    tour.Tap(Cart(tour));
    tour.Expect(kHall.Picture("rival_fight.png"));
    // The guards are closed without an attack, so the bought raid stays unused.
    tour.Tap(Screen().At({0.5f, 0.05f}));
}

void ReadOfARaid(Tour& tour) {
    while (kFormerPage.Find()) tour.Tap(kFormerPage);
    // Moves the time on, so that the mine opened at the beginning is ready to be collected.
    tour.Skip(10min);
    tour.Expect(kHall.Picture("decorate_239.png"));
    tour.Picture("mine-ready");
    tour.Tap(kHall.Picture("decorate_239.png"));
    tour.Wait(300ms);
    // Taken 300 milliseconds after the tap, while the collecting is still to be seen; the data is
    // checked afterwards.
    tour.Glimpse("mine-collected");
    tour.Expect("the mine is closed", [&] { return tour.User().GetMining().mines[0].IsEmpty(); });
    tour.ExpectSameOnServers();
    tour.Tap("mining_back_12");
    tour.Picture("raids");
    tour.Tap("mining_plunder_fights");
    tour.Picture("raid-fights");
    // Two windows with the same closing button lie open here. The second match is closed first,
    // after which the plain target is enough for the other.
    tour.Tap(kHall.Picture("button_23.png").Nth(1));
    tour.Tap(kHall.Picture("button_23.png"));
    tour.Tap(kHall.Picture("button_18.png"));
    tour.ExpectNo(kHall);
}

}  // namespace

void WorkInTheMines(Tour& tour) {
    OpenMine(tour);
    ChangeHeroes(tour);
    Plunder(tour);
    BuyAPlunder(tour);
    ReadOfARaid(tour);
}

}  // namespace desktop
