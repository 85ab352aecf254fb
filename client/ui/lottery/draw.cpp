/*
 * Carries out a draw from the tap to the request. Draw checks the conditions of the VIP draw,
 * builds a purchase with its price and leaves payment to the spending prompts, whose purchase
 * calls Send. Errors found here and those from the server end in ShowVipLotteryError.
 */
#include "client/ui/lottery/draw.h"

#include "client/systems/lottery_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/vip_limit.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/lottery/draws.h"
#include "common/world/game_host.h"

namespace {

constexpr SError kVipErrors[] = {
    {kVipLotteryFailed, "VIP_LOTTERY_UNKNOW"},
    {kVipLotteryOutdated, "VIP_LOTTERY_OLD"},
};

void OfferRecharge(const std::string& text) {
    // Closes the draws, if they are open, before the recharge window is entered.
    const auto goThere = [] {
        if (CGameBaseLayer* draws = FindWindow(kFuncLottery)) draws->CloseUI();
        Enter(kFuncRecharge);
    };
    Confirm(Windows(), text, goThere, "UI_GOTO_VIP");
}

void Send(uint8_t kind, bool ten) {
    // Runs only after the purchase has gone through its prompts, so the system is looked up again.
    if (!Lottery()) return;
    if (kind == kVipLottery) {
        Lottery()->SendVipLottery();
    } else {
        Lottery()->SenderLottery(kind, ten);
    }
}

}  // namespace

void Draw(uint8_t kind, bool ten, EFullBag fullBag) {
    const CGameUser* user = GetUser();
    if (!user || !Windows()) return;
    // The other kinds have no conditions of their own here; their price is left to the purchase.
    const EVipLotteryError error = kind == kVipLottery ? CheckVipLottery(*user) : kVipLotteryAllowed;
    if (error != kVipLotteryAllowed) return ShowVipLotteryError(error);

    const auto price = [kind, ten](const CGameUser& buyer) { return PriceOfDraw(buyer, kind, ten); };
    const ECoin coin = kind == kGoldLottery ? ECoin::kGold : ECoin::kDiamonds;
    // Holds the price of this moment and also the function that works it out for a given user.
    const SPurchase purchase{{coin, price(*user)}, price, [kind, ten] { Send(kind, ten); }};
    if (fullBag == EFullBag::kAskFirst && !user->GetBags().CheckCanAddItem()) {
        ConfirmSpending(Windows(), LanStringFind("BAG_FULL"), purchase);
    } else {
        Spend(Windows(), purchase);
    }
}

void ShowVipLotteryError(uint8_t error) {
    if (error == kVipLotteryVipTooLow) {
        const std::string tip = VipLimitText(EVipThing::kVipDraw, EVipLimit::kUsedUp);
        // Without a tip there is nothing to offer, and no prompt appears.
        if (!tip.empty()) OfferRecharge(tip);
    } else if (error == kVipLotteryNoDiamonds) {
        OfferRecharge(LanStringFind("UI_NOR_RMB"));
    } else {
        ShowErrorOf(kVipErrors, error);
    }
}
