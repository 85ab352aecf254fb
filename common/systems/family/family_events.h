#pragma once

#include "qo_lib/event.h"

// The first argument of these is the FamilyInfo*.
extern qo_lib::QoEventDefine EV_FamilySave;
extern qo_lib::QoEventDefine EV_FamilyAddMember;           // FamilyMemberInfo*
extern qo_lib::QoEventDefine EV_FamilyBeforeRemoveMember;  // FamilyMemberInfo*, bool the member left voluntarily
extern qo_lib::QoEventDefine EV_FamilyRemoveMember;
extern qo_lib::QoEventDefine EV_FamilyLevelUp;

// Only servers send these.
extern qo_lib::QoEventDefine EV_FamilyCreate;        // CGameUser* founder, FamilyInfo*
extern qo_lib::QoEventDefine EV_FamilyCreateFail;    // CGameUser*, int EFamilyError
extern qo_lib::QoEventDefine EV_FamilySendGarrison;  // CGameUser*, who has left a hero for hire
extern qo_lib::QoEventDefine EV_FamilyChangeName;    // CGameUser*, who has renamed the family, const char* its name
