// The player's bag: opens boxes, uses potions, sells junk.

#include "client/systems/item_client.h"
#include "common/model/item/bags.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "tests/client/life/life.h"

namespace {

// Offers two chores for the bag: one uses up the first suitable kind of item, the other sells
// junk. A call deals with one kind and returns true only when its request was sent and answered.
constexpr int kExpValue = 2;  // the key of what a potion gives to a hero

bool UseAnItem(Life& life) {
    const CBagMgr& bags = Life::User().GetBags();
    for (const CItemBaseClass* item : ItemSystem()->AllItems()) {
        int grid = 0;
        int count = bags.GetItemCount(item->id);
        const bool isForHeroes = item->releaseValues.count(kExpValue) != 0;
        // Items that give experience to heroes are passed over here, as are those that aren't used
        // from the bag.
        if (count == 0 || isForHeroes || item->useType != CItemBaseClass::kUseFromBag) continue;
        if (!bags.GetItemWithIndex(item->id, &grid) || Life::User().GetLevel() < item->minLevel) continue;
        if (ItemSystem()->SendUseItem(item->id, grid, count)) return life.Answered();
    }
    return false;
}

bool SellJunk(Life& life) {
    for (const uint32_t junk : {4008u, 4009u}) {
        if (Life::User().GetBags().GetItemCount(junk) > 0) {
            // Returns at the first kind found: with both in the bag, 4008 goes now and 4009 in a
            // later call.
            return ItemSystem()->SendSellItem({junk}) && life.Answered();
        }
    }
    return false;
}

const RegisterChores chores({
    {"bag: something is used", kFuncBag, SChore::kAgain, UseAnItem},
    {"bag: junk is sold", kFuncBag, SChore::kAgain, SellJunk},
});

}  // namespace
