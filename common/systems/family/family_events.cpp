/*
 * Defines the event objects that the header declares extern; the string beside each name gives the
 * argument types in order, so it must agree with the arguments listed in the header.
 */
#include "common/systems/family/family_events.h"

using qo_lib::QoEventDefine;

QoEventDefine EV_FamilySave("EV_FamilySave", "p");
QoEventDefine EV_FamilyAddMember("EV_FamilyAddMember", "pp");
QoEventDefine EV_FamilyBeforeRemoveMember("EV_FamilyBeforeRemoveMember", "ppb");
QoEventDefine EV_FamilyRemoveMember("EV_FamilyRemoveMember", "p");
QoEventDefine EV_FamilyLevelUp("EV_FamilyLevelUp", "p");
QoEventDefine EV_FamilyCreate("EV_FamilyCreate", "pp");
QoEventDefine EV_FamilyCreateFail("EV_FamilyCreateFail", "pi");
QoEventDefine EV_FamilySendGarrison("EV_FamilySendGarrison", "p");
QoEventDefine EV_FamilyChangeName("EV_FamilyChangeName", "Us");
