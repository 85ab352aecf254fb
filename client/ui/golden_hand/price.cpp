/*
 * Gives the golden hand's prices, for the next use from the table and for several uses from the
 * user's own check, with no value when either refuses.
 */
#include "client/ui/golden_hand/price.h"

#include "common/data/income_tables.h"
#include "common/model/user/user.h"

std::optional<int64_t> PriceOfHand(const CGameUser& user) {
    const SGoldHand* row = ResFindGoldHand(user.goldHand.uses + 1);
    if (!row) return std::nullopt;
    return row->diamonds;
}

std::optional<int64_t> PriceOfSeveralHands(const CGameUser& user) {
    int uses = 0;
    int cost = 0;
    if (user.CheckMoreHand(uses, cost, nullptr) != kGoldHandAllowed) return std::nullopt;
    return cost;
}
