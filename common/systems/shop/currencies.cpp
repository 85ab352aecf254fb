#include "common/systems/shop/currencies.h"

#include <array>

#include "common/model/arithmetic.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_system.h"

namespace {

// The removals of these two leave the booking to their arenas.
void TakeOrvikPatches(CGameUser& user, int32_t amount) {
    user.OnOrvikPatchUpdate(-TakeUpTo(user.orvik.patches, amount));
}
void TakeDuelFragments(CGameUser& user, int32_t amount) {
    user.OnLBSFragmentUpdate(-TakeUpTo(user.lbs.fragments, amount));
}

template <auto kRemove>
void Take(CGameUser& user, int32_t amount) {
    (user.*kRemove)(amount);
}

constexpr std::array<SCurrency, kCostTypeCount> kCurrencies = {{
    {[](const CGameUser& user) { return user.data.money; }, Take<&CGameUser::RemoveMoney>, kBuyLacksGold},
    {[](const CGameUser& user) { return user.data.diamonds; }, Take<&CGameUser::RemoveDiamond>, kBuyLacksDiamonds},
    {[](const CGameUser& user) { return user.orvik.patches; }, TakeOrvikPatches, kBuyLacksOrvikPatches},
    {[](const CGameUser& user) { return user.tower.patches; }, Take<&CGameUser::RemoveBabelPatch>,
     kBuyLacksTowerPatches},
    {[](const CGameUser& user) { return user.lbs.fragments; }, TakeDuelFragments, kBuyLacksDuelFragments},
    {[](const CGameUser& user) { return user.pveOrvik.patches; }, Take<&CGameUser::RemovePveOrvikPatch>,
     kBuyLacksPveOrvikPatches},
    {[](const CGameUser& user) { return user.campWar.feats; }, Take<&CGameUser::RemoveFeats>, kBuyLacksFeats},
}};

}  // namespace

const SCurrency* FindCurrency(int costType) {
    return costType >= 0 && costType < kCostTypeCount ? &kCurrencies[costType] : nullptr;
}
