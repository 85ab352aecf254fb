/*
 * Defines the creature events as global objects, each made from a name and a signature with one
 * letter per argument. The creature is the first p in each of them; there are no functions here.
 */
#include "common/model/creature_events.h"

using qo_lib::QoEventDefine;

QoEventDefine EVENT_CRE_ENTERWORLD("cre enter world", "p");
QoEventDefine EVENT_CRE_POSTENTERWORLD("cre post enter world", "p");
QoEventDefine EV_FamilyEnterWorldOK("EV_FamilyEnterWorldOK", "p");
QoEventDefine EVENT_CRE_LEAVEWORLD("cre leave world", "p");
QoEventDefine EVENT_CRE_BEFORE_DESTROY("EVENT_CRE_BEFORE_DESTROY", "p");

QoEventDefine EVENT_CRE_ENTERMAP("cre enter map", "ppb");
QoEventDefine EVENT_CRE_LEAVEMAP("cre leave map", "pp");
QoEventDefine EVENT_CRE_MAP_CHANGED("cre map changed", "pi");
QoEventDefine EVENT_CRE_MOVE("cre move", "pp");
QoEventDefine EVENT_CRE_ACTION_BEGIN("cre action begin", "pp");
QoEventDefine EVENT_CRE_ACTION_END("cre action end", "pp");
QoEventDefine EVENT_CRE_ACTION_UPDATE("cre action update", "pp");

// For fights the second pointer is the other side: the target of an attack, the attacker of the
// one attacked, the victim of a kill.
QoEventDefine EVENT_CRE_ATTACK("cre attack", "pp");
QoEventDefine EVENT_CRE_BEATTACK("cre be attack", "pp");
QoEventDefine EVENT_CRE_DIE("cre die", "ppc");
QoEventDefine EVENT_CRE_REVIVE("cre revive", "ppf");
QoEventDefine EVENT_CRE_KILL("cre kill", "pp");
// Damage and healing share one shape: creature, other creature, 32-bit amount.
QoEventDefine EVENT_CRE_RECVDAMAGE("cre recv damage", "ppi");
QoEventDefine EVENT_CRE_RECVHP("cre recv hp", "ppi");
QoEventDefine EV_CreSpecialStateChanged("special state changed", "p");
QoEventDefine EV_CreFuryChanged("EV_CreFuryChanged", "pi");
QoEventDefine EV_DmgPreReceiveUseUp("EV_DmgPreReceiveUseUp", "p");
QoEventDefine EVENT_NPC_CHARM_CHANGED("EVENT_NPC_CHARM_CHANGED", "p");

QoEventDefine EV_CreMoneyChanged("EV_CreMoneyChanged", "pi");
QoEventDefine EV_CreDiamondChanged("EV_CreDiamondChanged", "pi");
QoEventDefine EV_CreUseDiamond("EV_CreUseDiamond", "pi");
// The bool comes after the amount here, but before the numbers in the level event below, so
// handlers can't treat both alike.
QoEventDefine EV_CreExpChanged("EV_CreExpChanged", "pib");
QoEventDefine EV_CreLevelUp("EV_CreLevelUp", "pbwwww");
QoEventDefine EV_CreShowAttribChanged("Cre ShowAttrib Changed", "pi");
