#pragma once

#include "qo_lib/event.h"

// Events whose names and arguments are agreed, but which neither the client nor the local servers send.

// Things that a player has done. The local servers count them themselves (localserver/realm/deed.h).
extern qo_lib::QoEventDefine EVENT_SEV_USER_BORN;
extern qo_lib::QoEventDefine EVENT_USER_LOTTERY;
extern qo_lib::QoEventDefine EV_UserGoldHand;
extern qo_lib::QoEventDefine EVENT_PLAYER_RECHARGE;
extern qo_lib::QoEventDefine EV_UserCompleteBabel;
extern qo_lib::QoEventDefine EV_BATTIE_FINISH;
extern qo_lib::QoEventDefine EV_EXPLORE_FINISH;
extern qo_lib::QoEventDefine EV_CrePetTask;
extern qo_lib::QoEventDefine EVENT_USER_WINCOUNTCHANGE;

// Activities and shops.
extern qo_lib::QoEventDefine EVENT_ADD_ACTIVITY;
extern qo_lib::QoEventDefine EVENT_REMOVE_ACTIVITY;
extern qo_lib::QoEventDefine EVENT_REMOVE_ACTIVITY_RECHARGE;
extern qo_lib::QoEventDefine EVENT_SHOP_DIAMOND_REFRESH;
extern qo_lib::QoEventDefine EVENT_SHOP_PACKAGE_RELOAD;

// Fights and fonts.
extern qo_lib::QoEventDefine EVENT_ROUND_FIGHT_BEGIN_BIGSKILL;
extern qo_lib::QoEventDefine EVENT_ROUND_FIGHT_END_BIGSKILL;
extern qo_lib::QoEventDefine EVENT_CHANGE_FONT_OVER;
