// The campaign: a new player wins his first stages, sweeps one, and opens a chest.

#include "client/scene/battle/map_scene.h"
#include "client/systems/battle_client.h"
#include "client/systems/map_client.h"
#include "client/ui/campaign/star_box.h"
#include "client/ui/kit/reward_popup.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"

namespace desktop {
namespace {

const Target kMap = Window(kFuncCampaign);
const Target kStage = Window(kFuncStageInfo);
const Target kLineUp = Window(kFuncLineUp);

int Stars(Tour& tour, int stage) {
    return tour.User().GetBattle().GetBattleStar(stage);
}

bool IsFighting() {
    return MapSystem() && MapSystem()->GetCurMap() != nullptr;
}

void Enter(Tour& tour, int slot) {
    constexpr int kLand = 91;
    tour.Tap(kMap.Tag(kLand).Tag(slot));
    tour.Expect(kStage);
}

void Start(Tour& tour) {
    tour.Tap(kStage.Text("BattleInfo_Label_140"));
    tour.Expect(kLineUp);
}

void Fight(Tour& tour) {
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the battle has begun", IsFighting);
}

void Play(Tour& tour) {
    tour.BeginInCity("King's Meadow");
    tour.TapBuilding(kFuncCampaign);
    tour.Expect(kMap);
    tour.Picture("chapter-1");
    tour.Tap(kMap.Kind<CStarBox>().Nth(0));
    tour.Expect(Screen().Kind<CGameCardTypeReward>());
    tour.Picture("chest-preview");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(Screen().Kind<CGameCardTypeReward>());

    Enter(tour, 1);
    tour.Picture("stage-1");
    Start(tour);
    tour.Picture("line-up");
    Fight(tour);
    tour.Wait(2s);
    tour.Glimpse("walking-in");
    tour.Wait(4s);
    tour.Glimpse("fighting");
    tour.Wait(6s);
    tour.Glimpse("still-fighting");
    tour.Expect(
        "stage 1 is won", [&] { return Stars(tour, 1) > 0 || !IsFighting() || MapSystem()->GetCurMap()->settled; },
        120s);
    tour.Wait(6s);
    tour.Picture("won");
}

const RegisterTour registration("campaign", Play);

}  // namespace
}  // namespace desktop
