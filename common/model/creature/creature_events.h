#pragma once

#include "common/world/events.h"

// The first argument is always the CGameCreature*. The comments name the arguments that follow.

extern qo_lib::QoEventDefine EVENT_CRE_ENTERWORLD;
extern qo_lib::QoEventDefine EVENT_CRE_POSTENTERWORLD;
extern qo_lib::QoEventDefine EV_FamilyEnterWorldOK;
extern qo_lib::QoEventDefine EVENT_CRE_LEAVEWORLD;
extern qo_lib::QoEventDefine EVENT_CRE_BEFORE_DESTROY;

extern qo_lib::QoEventDefine EVENT_CRE_ENTERMAP;       // CMap*, bool boss
extern qo_lib::QoEventDefine EVENT_CRE_LEAVEMAP;       // CMap*
extern qo_lib::QoEventDefine EVENT_CRE_MAP_CHANGED;    // EMapChange
extern qo_lib::QoEventDefine EVENT_CRE_MOVE;           // CMap*
extern qo_lib::QoEventDefine EVENT_CRE_ACTION_BEGIN;   // CAction*
extern qo_lib::QoEventDefine EVENT_CRE_ACTION_END;     // CAction*, which may never have begun
extern qo_lib::QoEventDefine EVENT_CRE_ACTION_UPDATE;  // CAction*

extern qo_lib::QoEventDefine EVENT_CRE_ATTACK;      // target
extern qo_lib::QoEventDefine EVENT_CRE_BEATTACK;    // attacker
extern qo_lib::QoEventDefine EVENT_CRE_DIE;         // killer or null, uint8_t reason
extern qo_lib::QoEventDefine EVENT_CRE_REVIVE;      // reviver, float share of hit points
extern qo_lib::QoEventDefine EVENT_CRE_KILL;        // victim
extern qo_lib::QoEventDefine EVENT_CRE_RECVDAMAGE;  // attacker, damage behind the shield
extern qo_lib::QoEventDefine EVENT_CRE_RECVHP;      // healer, amount
extern qo_lib::QoEventDefine EV_CreSpecialStateChanged;
extern qo_lib::QoEventDefine EV_CreFuryChanged;  // change
extern qo_lib::QoEventDefine EV_DmgPreReceiveUseUp;
extern qo_lib::QoEventDefine EVENT_NPC_CHARM_CHANGED;

extern qo_lib::QoEventDefine EV_CreMoneyChanged;       // change
extern qo_lib::QoEventDefine EV_CreDiamondChanged;     // change
extern qo_lib::QoEventDefine EV_CreUseDiamond;         // amount
extern qo_lib::QoEventDefine EV_CreExpChanged;         // amount, bool notify
extern qo_lib::QoEventDefine EV_CreLevelUp;            // bool, old and new level, the player's old and new stamina
extern qo_lib::QoEventDefine EV_CreShowAttribChanged;  // EShownAttrib bits

enum EShownAttrib { kShownKeepAlive = 1, kShownMaxHp = 2, kShownMoveSpeed = 4 };
