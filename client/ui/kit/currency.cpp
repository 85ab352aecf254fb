/*
 * Finds the look of a currency in a constant table, with the cost type as the index.
 */
#include "client/ui/kit/currency.h"

#include <array>

#include "common/model/item/item_tables.h"

namespace {

// The order must be that of the ECostType codes. A code added without an entry here would get null
// pointers for its name and picture.
constexpr std::array<SCurrencyLook, kCostTypeCount> kLooks = {{
    {"UI_SHOW_GOLD", "decorate_03.png", ECoin::kGold},
    {"UI_SHOW_DIAMOND", "decorate_04.png", ECoin::kDiamonds},
    {"CURRENCY_ORVIK", "decorate_126.png", ECoin::kOther},
    {"CURRENCY_TOWER", "decorate_201.png", ECoin::kOther},
    {"CURRENCY_DUEL", "decorate_223.png", ECoin::kOther},
    {"CURRENCY_PVE_ORVIK", "decorate_258.png", ECoin::kOther},
    {"CURRENCY_FEATS", "herowar_shopicon.png", ECoin::kOther},
}};

}  // namespace

const SCurrencyLook* FindCurrencyLook(int costType) {
    return costType >= 0 && costType < kCostTypeCount ? &kLooks[costType] : nullptr;
}
