/*
 * Guards each purchase so that it is sent once and at the price the player saw. Spend checks for a
 * purchase in progress, then the offer, then the player's means, and only then sends.
 * ConfirmSpending puts a question before that, and its OK ends in Spend, which checks everything
 * again.
 */
#include "client/ui/framework/spending.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/ui/framework/toast.h"
#include "common/world/events.h"
#include "qo_lib/log.h"

namespace {

// A second tap needs no message, but a player who waits for the connection does.
bool MaySpend(engine::Node* parent) {
    if (!App() || !GetUser()) return false;
    const CAwaitedReplies& awaited = App()->Link().AwaitedReplies();
    if (awaited.IsPurchaseInDoubt()) ShowToast(parent, LanStringFind("MSG_PURCHASE_IN_DOUBT"));
    return !awaited.IsPurchaseInDoubt() && !awaited.HasPurchase();
}

bool IsOnOffer(const SPurchase& purchase) {
    // An offer that is gone has no price, and that differs even from a shown price of 0.
    return GetUser() && purchase.priceNow(*GetUser()) == purchase.shown.amount;
}

}  // namespace

bool Spend(engine::Node* parent, const SPurchase& purchase) {
    Broadcast(CEV_SPENDING);
    if (!MaySpend(parent)) return false;
    if (!IsOnOffer(purchase)) {
        ShowToast(parent, LanStringFind("MSG_OFFER_CHANGED"));
        return false;
    }
    if (!CheckPrice(parent, purchase.shown)) return false;

    CAwaitedReplies& awaited = App()->Link().AwaitedReplies();
    awaited.Purchase(purchase.send);
    // After sending, either a reply is awaited or the offer is gone. With neither, another tap
    // could spend again.
    if (!awaited.HasPurchase() && IsOnOffer(purchase)) qo_lib::qoLog().Error("a purchase awaits no reply");
    return true;
}

CGameTipLayer* ConfirmSpending(engine::Node* parent, const std::string& question, SPurchase purchase,
                               const char* okKey) {
    Broadcast(CEV_SPENDING);
    if (!MaySpend(parent)) return nullptr;
    const uint32_t purchases = App()->Link().AwaitedReplies().CountPurchases();
    const auto agreed = [parent, purchases, purchase = std::move(purchase)] {
        // Time has passed since the question appeared, so a purchase may be under way by now.
        if (!MaySpend(parent)) return;
        if (App()->Link().AwaitedReplies().CountPurchases() != purchases) {
            return ShowToast(parent, LanStringFind("MSG_OFFER_CHANGED"));
        }
        Spend(parent, purchase);
    };
    return Confirm(parent, question, agreed, okKey);
}
