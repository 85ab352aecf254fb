/*
 * Puts a confirmation on the golden hand's window and fills it with the offer. On OK it hands the
 * price to Spend along with the action that sends the request, then closes.
 */
#include "client/ui/golden_hand/several_uses.h"

#include "client/systems/golden_hand_client.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/windows.h"
#include "client/ui/golden_hand/price.h"
#include "client/ui/kit/text_tools.h"
#include "common/model/user/user.h"

using namespace engine;

namespace {

enum WidgetTag { kCancel = 32, kOk = 34, kUses = 36, kCost = 39, kGain = 42 };

constexpr int kZ = 100;

class CGameMoreHand : public CGameBaseLayer {
public:
    bool init() override;
    void refreshInfo(int uses, int cost, int gold);

private:
    void Touch_OK();

    int m_cost = 0;
};

bool CGameMoreHand::init() {
    if (!LoadLayout("res/hand.ExportJson")) return false;
    OnTap(kCancel, [this] { CloseSoon(); });
    OnTap(kOk, [this] { Touch_OK(); });
    return HasAllWidgets();
}

void CGameMoreHand::refreshInfo(int uses, int cost, int gold) {
    // Kept because Touch_OK must spend the same amount that the player was shown.
    m_cost = cost;
    Format(kUses, uses);
    SetText(kCost, numToThreeString(cost));
    SetText(kGain, numToThreeString(gold));
}

void CGameMoreHand::Touch_OK() {
    // The system is looked up when the action runs, not when OK is tapped, as it may be gone by
    // then.
    const auto use = [] {
        if (GoldHand()) GoldHand()->SendMoreHand();
    };
    Spend(Parent(), {{ECoin::kDiamonds, m_cost}, PriceOfSeveralHands, use});
    CloseSoon();
}

}  // namespace

void ConfirmSeveralUses(CGameBaseLayer& window, int uses, int cost, int gold) {
    if (auto* question = window.Add(create<CGameMoreHand>(), kZ)) question->refreshInfo(uses, cost, gold);
}
