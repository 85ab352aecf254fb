/*
 * Defines event objects, each from a name and a string that describes its arguments. Broadcast and
 * Listen pass an event by its address, so sender and listener must use the same object, not
 * another one with an equal name.
 */
#include "common/world/reserved_events.h"

using qo_lib::QoEventDefine;

QoEventDefine EVENT_SEV_USER_BORN("sev_user_born", "p");
QoEventDefine EVENT_USER_LOTTERY("EVENT_USER_LOTTERY", "pii");
QoEventDefine EV_UserGoldHand("EV_UserGoldHand", "pi");
QoEventDefine EVENT_PLAYER_RECHARGE("player_recharge", "pdi");
QoEventDefine EV_UserCompleteBabel("EV_UserCompleteBabel", "pi");
QoEventDefine EV_BATTIE_FINISH("EV_BATTIE_FINISH", "pp");
QoEventDefine EV_EXPLORE_FINISH("EV_EXPLORE_FINISH", "pdi");
// The text name need not resemble the variable, so search for both.
QoEventDefine EV_CrePetTask("pet task", "pd");
QoEventDefine EVENT_USER_WINCOUNTCHANGE("EVENT_USER_WINCOUNTCHANGE", "p");

QoEventDefine EVENT_ADD_ACTIVITY("add_activity", "p");
// The capital letter is part of this name, unlike in add_activity.
QoEventDefine EVENT_REMOVE_ACTIVITY("remove_Activity", "p");
QoEventDefine EVENT_REMOVE_ACTIVITY_RECHARGE("EVENT_REMOVE_ACTIVITY_RECHARGE", "w");
QoEventDefine EVENT_SHOP_DIAMOND_REFRESH("EVENT_SHOP_DIAMOND_REFRESH", "pi");
QoEventDefine EVENT_SHOP_PACKAGE_RELOAD("EVENT_SHOP_PACKAGE_RELOAD", "");

QoEventDefine EVENT_ROUND_FIGHT_BEGIN_BIGSKILL("EVENT_ROUND_FIGHT_BEGIN_BIGSKILL", "p");
QoEventDefine EVENT_ROUND_FIGHT_END_BIGSKILL("EVENT_ROUND_FIGHT_END_BIGSKILL", "p");
QoEventDefine EVENT_CHANGE_FONT_OVER("EVENT_CHANGE_FONT_OVER", "");
