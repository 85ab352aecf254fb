#include "client/ui/task/go_to.h"

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"

namespace {

constexpr struct {
    uint32_t kind;
    EFUNC_TYPE target;
    EFUNC_TYPE back = kFuncTasks;
} kTargets[] = {
    {7, kFuncOrvik, kFuncNone},
    {8, kFuncCampaign},
    {9, kFuncLottery},
    {10, kFuncHeroes},
    {11, kFuncTower},
    {12, kFuncGoldenHand, kFuncNone},
    {13, kFuncExplore},
    {14, kFuncFamily},
    {15, kFuncRecharge},
    {17, kFuncPond},
    {18, kFuncWorldBoss, kFuncNone},
    {19, kFuncDuels, kFuncNone},
    {20, kFuncEnchant},
    {21, kFuncCampWar},
    {23, kFuncRecharge},
};

}  // namespace

void OpenGoToScene(CGameBaseLayer& tasks, uint32_t kind) {
    for (const auto& row : kTargets) {
        if (row.kind != kind) continue;
        const engine::Ref<CGameBaseLayer> alive(&tasks);
        Enter(row.target, row.back);
        // A small dialog lies over the tasks, and a place that only the server opens may stay closed.
        if (row.target != kFuncGoldenHand && FindWindow(row.target)) tasks.CloseSoon();
        return;
    }
    tasks.CloseSoon();  // it is done in the city
}
