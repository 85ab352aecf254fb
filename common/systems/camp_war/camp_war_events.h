#pragma once

#include "common/world/events.h"

// What happens in the cities of the camp war, where it is decided. "City" is a CampWarCityData*, "team" a
// const CampWarFightData*, which stays alive during the call at least.
extern qo_lib::QoEventDefine EV_CampWar_City_State;         // city
extern qo_lib::QoEventDefine EV_CampWar_City_ChangeCamp;    // city, which still has its old camp, and the winning team
extern qo_lib::QoEventDefine EV_CampWar_Camp_Plunder;       // int the plundered camp, winning team, city
extern qo_lib::QoEventDefine EV_CampWar_Team_Dismiss;       // a team that has left its city
extern qo_lib::QoEventDefine EV_CampWar_Reload_Packet;      // city: its teams are others, or fewer
extern qo_lib::QoEventDefine EV_CampWar_City_Team_Add;      // city
extern qo_lib::QoEventDefine EV_CampWar_User_Add_Activity;  // team, bool it has defended, int hit points of the clash
