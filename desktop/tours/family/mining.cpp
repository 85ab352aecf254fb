// The mines: heroes go to work, the mine of another is plundered, and a visitor is looked up.

#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/modes/mining/hall.h"
#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"
#include "engine/scrolling/table_view.h"

namespace desktop {
namespace {

const Target kLineUp = Window(kFuncLineUp);

void Choose(Tour& tour, std::initializer_list<const char*> heads) {
    for (const char* head : heads) tour.Tap(kLineUp.Kind<CGridList>().Picture(head));
}

void OpenMine(Tour& tour) {
    tour.TapBuilding(kFuncMining);
    tour.Picture("mines");
    tour.Tap("mining_back_11");
    tour.Picture("mining-rules");
    tour.Tap(Screen().At({0.5f, 0.05f}));
    tour.Tap(Screen().Picture("decorate_228.png"));
    tour.Picture("mining-kind");
    tour.Tap("mining_choose1_46");
    tour.Picture("mining-time");
    tour.Tap(Screen().Picture("mining_hours_1.png"));
    Choose(tour, {"head106.png", "head107.png"});
    tour.Picture("miners-chosen");
    tour.Tap("UI_MINING_SEND");
    tour.ExpectNo(kLineUp);
    tour.Expect("UI_MINING_ZHAN");
    tour.Picture("mine-open");
}

}  // namespace

void WorkInTheMines(Tour& tour) {
    OpenMine(tour);
}

}  // namespace desktop
