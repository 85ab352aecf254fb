// The bag and the window of fragments follow what the player has.

#include "client/core/reactions.h"
#include "client/core/client_events.h"
#include "client/systems/item_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/item/bag/item_page.h"
#include "common/model/item/bags.h"
#include "common/systems/item/item_system.h"

namespace {

// Calls the function for whichever of the two windows is open. As it takes a plain function
// pointer, the lambdas passed in can't capture anything.
void OnPages(void (*refresh)(CItemPage&)) {
    for (const EFUNC_TYPE id : {kFuncBag, kFuncChips}) {
        if (auto* page = FindWindow<CItemPage>(id)) refresh(*page);
    }
}

void OnAnswer() {
    // Refreshes at once, which also cancels a refresh that changes of the bag had scheduled.
    OnPages([](CItemPage& page) { page.OverLoaded(true); });
}

void OnBagChanged() {
    OnPages([](CItemPage& page) { page.OverLoadSoon(); });
}

const RegisterReactions reactions("item-bag", [](CReactions& on) {
    // Answers to the player's own actions, which may close the panel, are kept apart from changes
    // of the bag, which leave it open as long as the item exists.
    for (qo_lib::QoEventDefine* answer :
         {&EVENT_ITEM_SELL, &EVENT_ITEM_SYNTHESIS, &EVENT_ITEM_USE_EXP, &CEV_ITEM_USED}) {
        on.Event(*answer, OnAnswer);
    }
    for (qo_lib::QoEventDefine* change : {&EVENT_ITEM_BAGITEM_AFTER_ADD, &EVENT_ITEM_BAGITEM_UPDATE,
                                          &EVENT_ITEM_BAGITEM_AFTER_REMOVE, &CEV_USER_UPDATED}) {
        on.Event(*change, OnBagChanged);
    }
});

}  // namespace
