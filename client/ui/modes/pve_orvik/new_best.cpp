/*
 * Shows a popup with the old and the new best rank, the places gained and the diamonds earned.
 * ShowNewBestRank puts it over the running scene and only then fills it through SetRole, because
 * the texts live in the layout that init loads. The popup closes on its button or on a touch
 * elsewhere.
 */
#include "client/ui/modes/pve_orvik/new_best.h"

#include "client/ui/framework/base_layer.h"
#include "client/ui/kit/text_tools.h"
#include "common/protocol/pve_orvik.h"
#include "engine/tree/scene.h"

using namespace engine;

namespace {

enum WidgetTag { kOldRank = 58, kNewRank = 59, kGained = 61, kDiamonds = 63, kOk = 64, kReward = 271 };

constexpr int kOverTheResult = 1001;

// Shows a new best rank until the next tap.
class CGamePveOrvikUpMaxTopUI : public CGameBaseLayer {
public:
    CGamePveOrvikUpMaxTopUI() : CGameBaseLayer(150) {}

    bool init() override {
        if (!LoadLayout("res/pveorvik_upmax.ExportJson")) return false;
        SetText(kReward, LanStringFind("pve_orvik_up_4"));
        OnTap(kOk, [this] { CloseSoon(); });
        return HasAllWidgets();
    }

    void SetRole(const SPveOrvikNewBest& best) {
        SetText(kOldRank, FormatText(LanStringFind("pve_orvik_up_1"), best.oldRank));
        SetText(kNewRank, FormatText(LanStringFind("pve_orvik_up_2"), best.newRank));
        // A better rank is a smaller number, so the old one comes first: from 120 to 95 shows 25.
        SetText(kGained, FormatText(LanStringFind("pve_orvik_up_3"), best.oldRank - best.newRank));
        SetText(kDiamonds, numToThreeString(best.diamonds));
    }

private:
    void addListener() override {
        SwallowTouches().ended = [this](Touch&) { CloseUI(); };
    }
};

}  // namespace

void ShowNewBestRank(const SPveOrvikNewBest& best) {
    // An old rank of 0 marks that there is no news, so callers can pass on whatever they hold
    // without checking it.
    if (best.oldRank == 0 || !RunningScene()) return;
    auto* popup = RunningScene()->Add(create<CGamePveOrvikUpMaxTopUI>(), kOverTheResult);
    if (popup) popup->SetRole(best);
}
