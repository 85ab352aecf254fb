/*
 * Decides what a request for more stamina leads to: a purchase, a higher VIP level, more diamonds
 * or a short message. CheckBuyBp of the user makes the choice, and ShowBuyBp turns its result into
 * the matching question. The number of purchases so far is the index into the VIP level's price
 * list, so the length of that list is also the limit.
 */
#include "client/ui/hud/buy_stamina.h"

#include "client/systems/misc_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/spending.h"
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

// The price of the next purchase, or nothing once the list is used up. With two bought, it is the
// third entry. It goes along with the purchase as a function, so the price can be worked out again
// from the user.
std::optional<int64_t> StaminaPrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    const size_t bought = user.stamina.purchases;
    if (!vip || bought >= vip->buyBp.size()) return std::nullopt;
    return vip->buyBp[bought];
}

void BuyStamina() {
    if (MiscSystem()) MiscSystem()->SendBuyBp();
}

void OfferStamina(engine::Node* parent, const CGameUser& user) {
    // Relies on CheckBuyBp having allowed the purchase: neither the VIP entry nor the index is
    // checked here.
    const std::vector<int>& prices = user.GetVipInfo()->buyBp;
    const int bought = user.stamina.purchases;
    const std::string offer =
        FormatText(LanStringFind("UI_SHORTCUT_BUY_BP"), prices[bought], GetBuyBPCount(), bought, prices.size());
    ConfirmSpending(parent, offer, {{ECoin::kDiamonds, prices[bought]}, StaminaPrice, BuyStamina}, "UI_GET_BP");
}

void OfferHigherVip(engine::Node* parent, const SVipInfo& present) {
    // The present level never beats itself, so the search starts with the next one. It stops at
    // the first level with a longer price list, or with null after the last: from 2 prices it
    // passes over another level with 2 and takes one with 3.
    const SVipInfo* better = &present;
    while (better && better->buyBp.size() <= present.buyBp.size()) better = ResFindVipInof(better->level + 1);
    if (!better) return ShowToast(LanStringFind("UI_BUY_BP_COUNT"));

    // Stored levels are one higher than displayed ones, so level 4 is offered as 3.
    const std::string offer = FormatText(LanStringFind("UI_UP_VIP_TIP"), better->level - 1);
    const auto recharge = [] { Enter(kFuncRecharge); };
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
