// The arena in which players steer one hero each: alone, with a team of the family, and as the guest of another.

#include "client/core/client_events.h"
#include "client/systems/map_client.h"
#include "client/ui/kit/hero_head.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/arenas/steps.h"
#include "desktop/tours/family/steps.h"
#include "engine/scrolling/table_view.h"

namespace desktop {
namespace {

const Target kHall = Window(kFuncOrvik);
const Target kRoom = Window(kFuncOrvikWait);

void ExpectFight(Tour& tour) {
    tour.Expect("the fight has begun", [] { return MapSystem()->GetCurMap() != nullptr; });
}

}  // namespace

void FightAlone(Tour& tour) {
    tour.TapBuilding(kFuncOrvik);
    tour.Expect(kHall.Text("UI_ORVIK_ONE"));
    tour.Picture("hall");
    tour.Tap("UI_ORVIK_BUTTON_HELP");
    tour.Picture("guide");
    tour.Tap(kHall.Picture("button_23.png"));
    tour.Tap("UI_ORVIK_BUTTON_INFO");
    tour.Picture("rules");
    tour.Tap("UI_ORVIK_TITLE");
    tour.Tap("UI_ORVIK_BUTTON_TOP");
    tour.Picture("ranking");
    tour.Tap(Window(kFuncOrvikTop).Picture("button_23.png"));

    tour.Tap("UI_ORVIK_ONE");
    tour.Picture("room-of-one");
    tour.Tap("UI_ORVIK_WAIT_ROLE_SELF");
    tour.Picture("choice");
    tour.Tap(Window(kFuncOrvikHeroes).Kind<CStarLvHead>().Nth(1));
    tour.Tap("UI_ORVIK_START");
    tour.Glimpse("search");
    tour.Tap("UI_ORVIK_STOP");
    tour.Tap("UI_ORVIK_START");
    ExpectFight(tour);
    tour.Wait(3s);
    tour.Picture("fight");
}

void FightInATeam(Tour& /*tour*/) {
}

void BuyAFight(Tour& /*tour*/) {
}

}  // namespace desktop
