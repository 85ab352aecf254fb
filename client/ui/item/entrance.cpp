// The entrances to the bag, the enchanting and the soul exchange.

#include "client/core/game_client.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/entrances.h"
#include "common/data/script_config.h"

namespace {

// Reads the settings at each call, so the gate below is given the function and not a number.
int EnchantLevel() {
    return App()->Config().game["enchant"]["enchant_lv"];
}

const RegisterEntrance bagEntrance(kFuncBag, [](SEntrance& bag) {
    bag.open = OpenAndRefresh;
    // ItemSystem() may be null, and then the bag has no mark.
    bag.isMarked = [](CGameUser&) { return ItemSystem() && !ItemSystem()->NewItems().empty(); };
});

const RegisterEntrance enchantEntrance(kFuncEnchant, [](SEntrance& enchant) {
    enchant.gate = FromLevel(EnchantLevel, "UI_ENDHANT_LEVEL");
});

const RegisterEntrance exchangeEntrance(kFuncChangeChip, [](SEntrance& exchange) {
    // ChipOpenLevel is read when the lambda is called, not when the entrance is registered.
    exchange.gate = FromLevel([] { return CGsCfg::ChipOpenLevel; });
});

}  // namespace
