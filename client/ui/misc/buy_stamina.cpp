/*
 * Turns the verdict of CheckBuyBp into a question: buy at the next price, get a higher VIP level
 * once the purchases are used up, or get more diamonds; the remaining refusals become toasts from
 * kErrors.
 */
#include "client/ui/misc/buy_stamina.h"

#include "client/systems/misc_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

const SError kErrors[] = {
    {kBuyBpNoVip, "UI_VIPDATA_NOR", SError::kToast},
    {kBuyBpTooMuchStamina, "UI_BUY_BP_MAX", SError::kToast},
};

// For a user whom CheckBuyBp has allowed to buy, since the number of purchases so far is the index
// of the next price. With prices 20, 50 and 100 and one purchase made, the next costs 50.
void OfferStamina(engine::Node* parent, const CGameUser& user) {
    const std::vector<int>& prices = user.GetVipInfo()->buyBp;
    const int bought = user.stamina.purchases;
    const std::string offer =
        FormatText(LanStringFind("UI_SHORTCUT_BUY_BP"), prices[bought], GetBuyBPCount(), bought, prices.size());
    // The system is fetched again when the player answers, as it may be gone by then.
    const auto buy = [] {
        if (MiscSystem()) MiscSystem()->SendBuyBp();
    };
    ConfirmSpending(parent, offer, {ECoin::kDiamonds, prices[bought]}, buy, "UI_GET_BP");
}

void OfferHigherVip(engine::Node* parent, const SVipInfo& present) {
    // Climbs one level at a time to the first that allows more purchases. From level 3 with four
    // prices, past level 4 with four, it stops at level 5 with six, and the text gets 4. Running
    // out of levels ends in a toast.
    const SVipInfo* better = &present;
    while (better && better->buyBp.size() <= present.buyBp.size()) better = ResFindVipInof(better->level + 1);
    if (!better) return ShowToast(LanStringFind("UI_BUY_BP_COUNT"));

    const std::string offer = FormatText(LanStringFind("UI_UP_VIP_TIP"), better->level - 1);
    const auto recharge = [] { OpenWindow(kFuncRecharge); };
    Confirm(parent, offer, recharge, "UI_UP_VIP");
}

}  // namespace

void ShowBuyBp(engine::Node* parent) {
    const CGameUser* user = GetUser();
    if (!parent || !user || !Windows()) return;
    switch (const EBuyBpResult result = user->CheckBuyBp()) {
        case kBuyBpAllowed:
            return OfferStamina(parent, *user);
        case kBuyBpUsedUp:
            return OfferHigherVip(parent, *user->GetVipInfo());
        case kBuyBpNoDiamonds:
            return OfferMore(parent, ECoin::kDiamonds);
        default:
            ShowErrorOf(kErrors, result);
    }
}
