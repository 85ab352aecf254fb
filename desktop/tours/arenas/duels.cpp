// Duels with players nearby: one who never answers, and one who accepts and wants a return match.

#include "client/scene/battle/map_client.h"
#include "client/systems/lbs_client.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/arenas/steps.h"

namespace desktop {
namespace {

const Target kHall = Window(kFuncDuels);
const Target kLineUp = Window(kFuncLineUp);
// Indices for Card. The nearest neighbour accepts and later asks for a return match, the next one
// lets the player wait.
constexpr size_t kFriendly = 0;
constexpr size_t kSilent = 1;
constexpr int kLeaveResult = 6;

// By their distance: the nearest is 0.
Target Card(size_t neighbour) {
    // The search runs inside the lambda at every Find, so a card can be named before the hall has
    // loaded it. One picture leads to a first card, whose parent holds them all; the index then
    // counts the parent's children. Without that picture the count is 0, and any index gives null.
    return {"neighbour " + std::to_string(neighbour), [neighbour]() -> engine::Node* {
                const engine::Node* card = kHall.Picture("decorate_215.png").Find();
                const size_t count = card ? card->Parent()->ChildCount() : 0;
                return neighbour < count ? card->Parent()->Children()[neighbour].Get() : nullptr;
            }};
}

// Ends at the line-up with the duel not yet started, so that the caller can start it.
void Challenge(Tour& tour, size_t neighbour) {
    tour.Tap(Card(neighbour));
    tour.Tap("lbsfight_info_27");
    tour.Expect(kLineUp);
}

// Follows a duel from its map's appearance to the result, and leaves the result on the screen for
// the caller to close.
void Watch(Tour& tour, const char* name) {
    const auto isThere = [] { return MapSystem()->GetCurMap() != nullptr; };
    tour.Expect("the duel has begun", isThere);
    tour.Wait(6s);
    tour.Glimpse(std::string(name) + "-fight");
    // The map is asked for anew at each test and may be null by then, hence the check before its
    // flag is read.
    tour.Expect(
        "the duel is over", [] { return MapSystem()->GetCurMap() && MapSystem()->GetCurMap()->settled; }, 150s);
    tour.Expect("END_POINTS");
    tour.Picture(std::string(name) + "-result");
}

}  // namespace

void DuelTheNeighbours(Tour& tour) {
    tour.TapBuilding(kFuncDuels);
    tour.Expect(kHall);
    tour.Glimpse("duel-radar");
    // Index 9 needs ten cards, so this waits until the hall is well filled before the picture is
    // taken.
    tour.Expect(Card(9));
    tour.Picture("duel-hall");
    tour.Tap("UI_LBS_RULES");
    tour.Picture("duel-rules");
    tour.Tap(Screen().Picture("button_23.png"));

    // The silent neighbour comes first: nobody answers, and the player himself has to give up the
    // waiting.
    tour.Tap(Card(kSilent));
    tour.Picture("duel-player");
    tour.Tap("lbsfight_info_27");
    tour.Picture("duel-line-up");
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect(Window(kFuncDuelWait));
    tour.Picture("duel-waiting");
    tour.Tap("UI_LBS_WAIT_CANCEL");
    tour.ExpectNo(Window(kFuncDuelWait));
    // Giving up is followed by a new connection, which has to stand before the next challenge is
    // sent.
    tour.ExpectReconnect();
    tour.Picture("duel-back-home");

    Challenge(tour, kFriendly);
    tour.Tap(kLineUp.Text("Lineup_start"));
    Watch(tour, "duel");
    tour.Tap(Screen().Tag(kLeaveResult));
    tour.Expect(kHall);
    // Now the other player asks, so no card is tapped; agreeing leads straight to the line-up.
    tour.Expect(Window(kFuncDuelAsk), 60s);
    tour.Picture("duel-return-match");
    tour.Tap("UI_LBS_FIGHT_AGREE");
    tour.Expect(kLineUp);
    tour.Tap(kLineUp.Text("Lineup_start"));
    Watch(tour, "duel-again");
    tour.Tap(Screen().Tag(kLeaveResult));
    // The cards have to be back before the state is compared with the servers and the hall is
    // pictured.
    tour.Expect(Card(9));
    tour.ExpectSameOnServers();
    tour.Picture("duel-hall-again");
    tour.Tap(kHall.Picture("button_18.png"));
    tour.ExpectNo(kHall);
}

}  // namespace desktop
