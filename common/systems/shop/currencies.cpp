/*
 * Holds the table that ties each currency to the player's field, its message, its texts and its
 * error code. The amount functions return a reference, so the same row serves for reading through
 * HeldBy and for writing through Update. FindCurrency uses the cost type as the index into the
 * table, which is why the order of the rows is checked at compile time.
 */
#include "common/systems/shop/currencies.h"

#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/protocol/sync.h"

// clang-format off
constexpr SCurrency kCurrencies[kCostTypeCount] = {
    {kCostGold, [](CGameUser& user) -> int32_t& { return user.data.money; },
     s2c_sync::kMoney, "s2c_sync_user_changed_money",
     kBuyLacksGold, "NOT_ENOUGH_MONEY", "UI_SHOW_GOLD", "decorate_03.png", "m_BuyGold"},
    {kCostDiamonds, [](CGameUser& user) -> int32_t& { return user.data.diamonds; },
     s2c_sync::kDiamonds, "s2c_sync_user_changed_diamond",
     kBuyLacksDiamonds, "UI_NOR_RMB", "UI_SHOW_DIAMOND", "decorate_04.png", "m_Diamond"},
    {kCostOrvik, [](CGameUser& user) -> int32_t& { return user.orvik.patches; },
     s2c_sync::kOrvikPatch, "s2c_sync_user_changed_orvikpatch",
     kBuyLacksOrvikPatches, "BUY_FAIL_ORVIK", "CURRENCY_ORVIK", "decorate_126.png", "m_Orvik",
     &EV_UserOrvikPatchChanged},
    {kCostBabel, [](CGameUser& user) -> int32_t& { return user.tower.patches; },
     s2c_sync::kBabelPatch, "s2c_sync_user_changed_babelpatch",
     kBuyLacksTowerPatches, "BUY_BABLE_ORVIK", "CURRENCY_TOWER", "decorate_201.png", "m_Babel",
     &EV_UserBabelPatchChanged},
    {kCostLbs, [](CGameUser& user) -> int32_t& { return user.lbs.fragments; },
     s2c_sync::kLbsFragment, "s2c_sync_user_changed_lbs",
     kBuyLacksDuelFragments, "BUY_FAIL", "CURRENCY_DUEL", "decorate_223.png", "m_lbs",
     &EV_UserLBSFragmentChanged},
    {kCostPve, [](CGameUser& user) -> int32_t& { return user.pveOrvik.patches; },
     s2c_sync::kPveOrvikPatch, "s2c_sync_user_changed_pveorvikpatch",
     kBuyLacksPveOrvikPatches, "BUY_PVE_ORVIK", "CURRENCY_PVE_ORVIK", "decorate_258.png", "m_pve",
     &EV_UserPveOrvikPatchChanged},
    {kCostFeats, [](CGameUser& user) -> int32_t& { return user.campWar.feats; },
     s2c_sync::kFeats, "s2c_sync_user_changed_feats",
     kBuyLacksFeats, "UI_BUY_FEAT", "CURRENCY_FEATS", "herowar_shopicon.png", "iFeat",
     &EV_UserFeatsChanged},
};
// clang-format on

namespace {

// If the rows for kCostLbs (4) and kCostPve (5) changed places, position 4 would hold type 5 and
// the build would stop. A type added without a row leaves a zeroed row at the end, which fails
// too.
constexpr bool HasARowForEach() {
    for (int type = 0; type < kCostTypeCount; ++type) {
        if (kCurrencies[type].type != type || !kCurrencies[type].amount) return false;
    }
    return true;
}
static_assert(HasARowForEach(), "the rows stand in the order of ECostType");

}  // namespace

// The total replaces the amount held and the change is only passed on: 100 held, a total of 130
// and a change of 30 give 130. The field is set first, so OnCurrencyUpdate already finds the new
// total.
void SCurrency::Update(CGameUser& user, int32_t total, int32_t change) const {
    amount(user) = total;
    user.OnCurrencyUpdate(type, change);
}

// The range check protects the index: -1 and kCostTypeCount both give null.
const SCurrency* FindCurrency(int costType) {
    return costType >= 0 && costType < kCostTypeCount ? &kCurrencies[costType] : nullptr;
}

// Searches by error because the numbers of EBuyError don't follow ECostType: feats are 12 in one
// and 6 in the other.
const char* FindLackingKey(EBuyError error) {
    for (const SCurrency& currency : kCurrencies) {
        if (currency.lacking == error) return currency.lackingKey;
    }
    return nullptr;
}
