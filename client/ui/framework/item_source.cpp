#include "client/ui/framework/item_source.h"

#include <utility>

#include "client/ui/framework/windows.h"

namespace {

EFUNC_TYPE g_target = kFuncNone;
std::vector<SToSource> g_wayBack;

}  // namespace

void setToSource(EFUNC_TYPE target, std::vector<SToSource> windows) {
    g_target = target;
    g_wayBack = std::move(windows);
}

bool IsItemSource(EFUNC_TYPE id) {
    return id != kFuncNone && id == g_target;
}

void openToSource() {
    g_target = kFuncNone;
    for (const SToSource& step : std::exchange(g_wayBack, {})) {
        CGameBaseLayer* window = OpenWindow(step.id);
        if (!window || (step.restore && !step.restore(*window))) return;
    }
}
