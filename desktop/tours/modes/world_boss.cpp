// The world boss: the player fights until it falls, and then claims the rewards.

#include "client/scene/battle/map_client.h"
#include "client/systems/world_boss_client.h"
#include "client/ui/framework/grid_list.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/modes/steps.h"

namespace desktop {
namespace {

const Target kBoss = Window(kFuncWorldBoss);
const Target kLineUp = Window(kFuncLineUp);
const Target kFight = kBoss.Text("UI_WORLDBOSS_FIGHT");

// Null while no battle is loaded, so the callers test it before they look at settled.
CMap* Map() {
    return MapSystem()->GetCurMap();
}

void Begin(Tour& tour) {
    tour.Tap(kFight);
    tour.Expect(kLineUp);
}

// A missing map counts as not over yet, so this can be called straight after the start button, as
// the later fights do.
void Finish(Tour& tour) {
    tour.Expect(
        "the fight is over", [] { return Map() && Map()->settled; }, 200s);
}

// Waits for the boss window, which both the next fight and the reward start from.
void GoBack(Tour& tour) {
    tour.Tap("END_BUTTON_LEAVE");
    tour.Expect(kBoss);
}

// The longer way through one fight, with its automatic mode and the parts of its result checked.
// The later rounds skip these steps.
void FightForTheFirstTime(Tour& tour) {
    Begin(tour);
    tour.Picture("boss-line-up");
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the fight has begun", [] { return Map() && !Map()->settled; });
    tour.Tap("BATTLE_AUTO");
    tour.Wait(20s);
    tour.Glimpse("boss-fight");
    Finish(tour);
    tour.Expect(Screen().Picture("font_107.png"));
    tour.Expect("END_DAMAGE");
    tour.Expect("END_RANK");
    tour.Picture("boss-time-up");
    GoBack(tour);
}

}  // namespace

void BeatTheWorldBoss(Tour& tour) {
    tour.TapBuilding(kFuncWorldBoss);
    tour.Expect(kBoss);
    tour.Expect("the rewards are read from their first row", [] {
        const auto* rewards = dynamic_cast<const CGridList*>(kBoss.Kind<CGridList>().Find());
        // The list is at its first row when its content's upper edge isn't above its own. With a
        // height of 300 and content of 900, the offset must be -600 or less. If the list is
        // missing or is of another type, the cast gives null and the check doesn't hold.
        return rewards && rewards->Offset().y <= rewards->Height() - rewards->ContentSize().height;
    });
    tour.Picture("boss");
    tour.Tap(kBoss.Text("UI_WORLDBOSS_FIGHT_UP_GOLD"));
    tour.Expect(kBoss.Text("UI_WORLDBOSS_FIGHT_UP_ALLEADY"));
    tour.Picture("boss-power");
    FightForTheFirstTime(tour);
    tour.ExpectSameOnServers();
    tour.Picture("boss-resting");

    // The rest after the first fight is ended by confirming an offer, whereas the rounds below let
    // the time pass.
    tour.Tap(kBoss.Text("UI_WORLDBOSS_FIGHT_COOL"));
    tour.Picture("boss-skip-rest");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(kBoss.Text("UI_WORLDBOSS_FIGHT_COOL"));
    // The number of fights isn't fixed: the boss is fought until the system allows no more, and
    // the reward is taken after that.
    while (WorldBossSystem()->CanFight()) {
        // Comes before the fight begins, because the previous one has left the player resting.
        tour.Skip(61s);
        Begin(tour);
        tour.Tap(kLineUp.Text("Lineup_start"));
        Finish(tour);
        tour.Picture("boss-fought");
        GoBack(tour);
        tour.Wait(1s);
    }

    tour.Picture("boss-fallen");
    tour.Tap(kBoss.Text("UI_WORLDBOSS_REWARD_TAKE"));
    tour.Expect(kBoss.Text("UI_WORLDBOSS_REWARD_TAKEN"));
    tour.Picture("boss-rewarded");
    tour.ExpectSameOnServers();
    tour.Tap(kBoss.Picture("button_18.png"));
    tour.ExpectNo(kBoss);
}

}  // namespace desktop
