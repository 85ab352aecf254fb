// What the server says of the creatures in a fight that it runs.

#include "client/systems/sync/server_fight.h"

#include <algorithm>
#include <cmath>

#include "client/core/game_client.h"
#include "client/systems/sync/sync_system.h"
#include "common/expr/formula_events.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/world/world.h"

// Searches only the map the hero is on, and gives null without a hero or a map.
// World()->FindCreature, used by several handlers below, does not go through the hero's map.
CGameCreature* FindFighter(uint32_t id) {
    const CMap* map = GetOrvikHero() ? GetOrvikHero()->GetMap() : nullptr;
    return map ? map->FindCreById(id) : nullptr;
}

void CGameSystemSyncClt::RC_ActionBegin(uint32_t id, int16_t x, SActionBlock block) {
    constexpr float kLargestDrift = 100;
    CGameCreature* creature = GetOrvikHero() ? World()->FindCreature(id) : nullptr;
    // An empty block must be turned away here, because its first byte is read below.
    if (!creature || block.bytes.empty()) return;

    qo_lib::QoPacket action;
    action.BeginRead(block.bytes.data(), static_cast<int>(block.bytes.size()));
    // The hero's own action takes a separate way and is not moved to the x of the message.
    if (creature == GetOrvikHero()) return BeginForServer(*GetOrvikHero(), action, block.bytes[0]);
    // Small differences are left alone so that creatures do not jump. A creature at 500 stays
    // there when told 560, but is set to 650 when told 650, as 150 exceeds the limit of 100.
    if (std::fabs(creature->position.x - x) > kLargestDrift) creature->SetPosition(x);
    creature->Action().Serialize(action);
}

void CGameSystemSyncClt::RC_ActionUpdate(uint32_t id, int16_t x) {
    CGameCreature* creature = GetOrvikHero() ? World()->FindCreature(id) : nullptr;
    if (creature) creature->Action().UpdateMoveTo(x);
}

void CGameSystemSyncClt::RC_Position(uint32_t id, int32_t x) {
    if (CGameCreature* creature = World()->FindCreature(id)) {
        // No drift is tolerated here, unlike in RC_ActionBegin. The event passes on the position
        // read back from the creature.
        creature->SetPosition(static_cast<float>(x));
        Broadcast(EVENT_SYSC_POSITION, creature, creature->position.x);
    }
}

void CGameSystemSyncClt::RC_CreatureDie(uint32_t id, uint32_t killerId, uint8_t reason) {
    CGameCreature* creature = FindFighter(id);
    // A repeated message does not run the death a second time.
    if (!creature || creature->IsDead()) return;
    // The points are set to 0 before Die, whatever the damage messages have left. The killer may
    // be null if it is not on the map.
    creature->data.hp = 0;
    creature->Die(FindFighter(killerId), reason);
}

void CGameSystemSyncClt::RC_CreatureRevive(uint32_t id, uint32_t reviverId, float hpRate, int16_t x) {
    if (CGameCreature* creature = FindFighter(id)) creature->Revive(FindFighter(reviverId), hpRate);
    // The creature is looked up again instead of relying on the first pointer after Revive. The
    // position is set last, so it holds over one that Revive may have chosen.
    if (CGameCreature* creature = FindFighter(id)) creature->SetPosition(x);
}

void CGameSystemSyncClt::RC_ShownAttributes(const SShownAttributes& told) {
    CGameCreature* creature = World()->FindCreature(told.creatureId);
    if (!creature) return;
    // Only the fields whose bit is set in which are taken over; the others keep their values. The
    // numbers replace the additions of an attribute, not its base, and the creature is notified
    // after all of them are in place.
    if (told.which & kShownKeepAlive) creature->traits.keepAlive = told.keepAlive;
    if (told.which & kShownMaxHp) creature->data[kAttrMaxHp].additions = told.maxHp;
    if (told.which & kShownMoveSpeed) creature->data[kAttrMoveSpeed].additions = told.moveSpeed;
    creature->OnShowAttribChanged(told.which);
}

// The hero's own effects come through the skill system, with their times.
void CGameSystemSyncClt::RC_Effects(uint32_t id, SShownEffects&& effects) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(World()->FindCreature(id));
    // The container is null for the hero, for an unknown id and for a creature that is not a
    // CGameNpc. Read is called in each of these cases too.
    CEffectContainer* container = npc && npc != GetOrvikHero() ? &npc->Effects() : nullptr;
    effects.Read(container);
}

void CGameSystemSyncClt::RC_SpecialState(int16_t states) {
    if (CGameNpc* hero = GetOrvikHero()) hero->State_FromShort(states);
}

void CGameSystemSyncClt::RC_Fury(uint32_t id, int32_t change) {
    CGameCreature* creature = World()->FindCreature(id);
    if (!creature) return;
    // The message carries a change, not a total, and the result is held between 0 and kMaxFury. A
    // fury of 30 with a change of -50 becomes 0, while OnFuryUpdate still receives -50.
    creature->data.fury = std::clamp(WrapAdd(creature->data.fury, change), 0, CGameCreature::kMaxFury);
    creature->OnFuryUpdate(change);
}

void CGameSystemSyncClt::RC_MapBackground(const std::string& sheet, const std::string& frame, uint32_t durationMs) {
    // The cast gives the null map the pointer type CMap* among the event's arguments. The strings
    // belong to the message, so listeners must copy them to keep them.
    Broadcast(EVENT_SYSC_CHANGE_BACK_MAP, static_cast<CMap*>(nullptr), sheet.c_str(), frame.c_str(), durationMs);
}

void CGameSystemSyncClt::RC_ModelRate(uint32_t id, float rate, float growTime, float shrinkTime, uint32_t durationMs) {
    // The event takes the duration before the two times, in a different order from this method's
    // parameters.
    Broadcast(EVENT_SYSC_CHANGE_MODEL_RATE, id, static_cast<CMap*>(nullptr), rate, durationMs, growTime, shrinkTime);
}
