#include "client/ui/framework/item_source.h"

#include <memory>
#include <utility>

#include "client/core/reactions.h"
#include "client/ui/framework/windows.h"

namespace {

EFUNC_TYPE g_target = kFuncNone;
std::vector<SToSource> g_wayBack;

// The player may leave a battle for another place, which ends the way back. In the city's first tick the window may
// still be opening.
const RegisterReactions reactions("item source", [](CReactions& on) {
    on.EveryTick([wasMissing = std::make_shared<bool>(false)] {
        const bool isMissing = g_target != kFuncNone && Windows() && !FindWindow(g_target);
        if (std::exchange(*wasMissing, isMissing) && isMissing) setToSource(kFuncNone);
    });
});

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
