// Tells the open windows when something about the player has changed, so that none shows old values.

#include <memory>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "common/model/creature/creature_events.h"
#include "common/model/item/bags.h"
#include "common/model/user/user_events.h"
#include "common/systems/recharge/recharge_system.h"

namespace {

qo_lib::QoEventDefine* const kChanges[] = {
    &EV_UserCurrencyChanged,    &EVENT_ITEM_BAGITEM_AFTER_ADD,
    &EVENT_ITEM_BAGITEM_UPDATE, &EVENT_ITEM_BAGITEM_AFTER_REMOVE,
    &EV_CreExpChanged,          &EV_CreLevelUp,
    &EV_UserRewardVip,          &EVENT_RECHARGE,
    &EV_UserCrossDay,           &CEV_USER_UPDATED,
};

// Many changes may come at once, as with a chest, and the windows follow in the same frame.
const RegisterReactions reactions("windows", [](CReactions& on) {
    const auto isDue = std::make_shared<bool>(false);
    for (qo_lib::QoEventDefine* change : kChanges) {
        on.Event(*change, [isDue] { *isDue = true; });
    }
    on.EveryTick([isDue] {
        if (std::exchange(*isDue, false) && Windows()) Windows()->TellPlayerChanged();
    });
});

}  // namespace
