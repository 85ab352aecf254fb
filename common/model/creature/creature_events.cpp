/*
 * Ties what happens to a creature to the event system: each definition gives an event a name and a
 * signature, and the CGameCreature hooks broadcast it with the creature first and the details
 * after it. The hooks change and check nothing, so whatever a handler may read from the creature
 * has to be set before the hook is called. An override must call its base hook, as
 * CGameNpc::OnDead does after running the script, or handlers hear nothing. EV_CreExpChanged has
 * no hook here; CGameNpc::AddExp broadcasts it directly.
 */
#include "common/model/creature/creature_events.h"

#include "common/model/creature/creature.h"

using qo_lib::QoEventDefine;

QoEventDefine EVENT_CRE_ENTERWORLD("cre enter world", "p");
QoEventDefine EVENT_CRE_POSTENTERWORLD("cre post enter world", "p");
QoEventDefine EV_FamilyEnterWorldOK("EV_FamilyEnterWorldOK", "p");
QoEventDefine EVENT_CRE_LEAVEWORLD("cre leave world", "p");
QoEventDefine EVENT_CRE_BEFORE_DESTROY("EVENT_CRE_BEFORE_DESTROY", "p");

// The signature has one letter for each argument, in the order of the Broadcast call: here two
// pointers, the creature and the map, then a bool. A change to a hook's arguments needs the same
// change here.
QoEventDefine EVENT_CRE_ENTERMAP("cre enter map", "ppb");
QoEventDefine EVENT_CRE_LEAVEMAP("cre leave map", "pp");
QoEventDefine EVENT_CRE_MAP_CHANGED("cre map changed", "pi");
QoEventDefine EVENT_CRE_MOVE("cre move", "pp");
QoEventDefine EVENT_CRE_ACTION_BEGIN("cre action begin", "pp");
QoEventDefine EVENT_CRE_ACTION_END("cre action end", "pp");
QoEventDefine EVENT_CRE_ACTION_UPDATE("cre action update", "pp");

QoEventDefine EVENT_CRE_ATTACK("cre attack", "pp");
QoEventDefine EVENT_CRE_BEATTACK("cre be attack", "pp");
// The c stands for the 8-bit reason; in the next event f is the float rate.
QoEventDefine EVENT_CRE_DIE("cre die", "ppc");
QoEventDefine EVENT_CRE_REVIVE("cre revive", "ppf");
QoEventDefine EVENT_CRE_KILL("cre kill", "pp");
QoEventDefine EVENT_CRE_RECVDAMAGE("cre recv damage", "ppi");
QoEventDefine EVENT_CRE_RECVHP("cre recv hp", "ppi");
QoEventDefine EV_CreSpecialStateChanged("special state changed", "p");
QoEventDefine EV_CreFuryChanged("EV_CreFuryChanged", "pi");
QoEventDefine EV_DmgPreReceiveUseUp("EV_DmgPreReceiveUseUp", "p");
QoEventDefine EVENT_NPC_CHARM_CHANGED("EVENT_NPC_CHARM_CHANGED", "p");

QoEventDefine EV_CreMoneyChanged("EV_CreMoneyChanged", "pi");
QoEventDefine EV_CreDiamondChanged("EV_CreDiamondChanged", "pi");
QoEventDefine EV_CreUseDiamond("EV_CreUseDiamond", "pi");
QoEventDefine EV_CreExpChanged("EV_CreExpChanged", "pib");
// Each w is a 16-bit value. A rise from level 5 to 7 arrives as creature, flag, 5, 7, old stamina,
// new stamina.
QoEventDefine EV_CreLevelUp("EV_CreLevelUp", "pbwwww");
QoEventDefine EV_CreShowAttribChanged("Cre ShowAttrib Changed", "pi");

void CGameCreature::OnEnterWorld() {
    Broadcast(EVENT_CRE_ENTERWORLD, this);
}

void CGameCreature::OnPostEnterWorld() {
    Broadcast(EVENT_CRE_POSTENTERWORLD, this);
}

void CGameCreature::OnPostEnterWorldOK() {
    Broadcast(EV_FamilyEnterWorldOK, this);
}

// The code isn't passed on, so handlers can't tell why the creature leaves.
void CGameCreature::OnLeaveWorld(int /*code*/) {
    Broadcast(EVENT_CRE_LEAVEWORLD, this);
}

void CGameCreature::OnEnterMap(CMap* map, bool boss) {
    Broadcast(EVENT_CRE_ENTERMAP, this, map, boss);
}

void CGameCreature::OnLeaveMap(CMap* map) {
    Broadcast(EVENT_CRE_LEAVEMAP, this, map);
}

// Sends the map that the creature holds at this moment, so m_map must be up to date before the
// call.
void CGameCreature::OnMove() {
    Broadcast(EVENT_CRE_MOVE, this, m_map);
}

void CGameCreature::OnActionBegin(CAction* action) {
    Broadcast(EVENT_CRE_ACTION_BEGIN, this, action);
}

void CGameCreature::OnActionEnd(CAction* action) {
    Broadcast(EVENT_CRE_ACTION_END, this, action);
}

void CGameCreature::OnActionUpdate(CAction* action) {
    Broadcast(EVENT_CRE_ACTION_UPDATE, this, action);
}

void CGameCreature::OnDoAttack(CGameCreature* target) {
    Broadcast(EVENT_CRE_ATTACK, this, target);
}

void CGameCreature::OnBeAttacked(CGameCreature* attacker) {
    Broadcast(EVENT_CRE_BEATTACK, this, attacker);
}

void CGameCreature::OnKill(CGameCreature* victim) {
    Broadcast(EVENT_CRE_KILL, this, victim);
}

// The killer is null when a creature dies with its creator, so handlers have to check it.
void CGameCreature::OnDead(CGameCreature* killer, uint8_t reason) {
    Broadcast(EVENT_CRE_DIE, this, killer, reason);
}

void CGameCreature::OnRevive(CGameCreature* reviver, float rate) {
    Broadcast(EVENT_CRE_REVIVE, this, reviver, rate);
}

void CGameCreature::OnRecvDamage(CGameCreature* attacker, int32_t damage) {
    Broadcast(EVENT_CRE_RECVDAMAGE, this, attacker, damage);
}

void CGameCreature::OnRecvHp(CGameCreature* healer, int32_t amount) {
    Broadcast(EVENT_CRE_RECVHP, this, healer, amount);
}

void CGameCreature::OnFuryUpdate(int32_t change) {
    Broadcast(EV_CreFuryChanged, this, change);
}

void CGameCreature::OnMoneyUpdate(int32_t change) {
    Broadcast(EV_CreMoneyChanged, this, change);
}

void CGameCreature::OnDiamondUpdate(int32_t change) {
    Broadcast(EV_CreDiamondChanged, this, change);
}

// Only the second bool reaches the handlers. One call may span several levels, and a hero passes 0
// for both stamina values.
void CGameCreature::OnLevelUp(bool /*notify*/, bool flag, uint16_t oldLevel, uint16_t newLevel, uint16_t oldStamina,
                              uint16_t newStamina) {
    Broadcast(EV_CreLevelUp, this, flag, oldLevel, newLevel, oldStamina, newStamina);
}

// The bits can be combined: 6 reports maximum hit points (2) and move speed (4) together.
void CGameCreature::OnShowAttribChanged(int which) {
    Broadcast(EV_CreShowAttribChanged, this, which);
}
