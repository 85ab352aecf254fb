// What the server says of the creatures in a fight that it runs.

#include "client/systems/sync/server_fight.h"

#include <algorithm>
#include <cmath>

#include "client/core/game_client.h"
#include "client/systems/sync/sync_system.h"
#include "common/battle/skill/effect.h"
#include "common/expr/formula_events.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/protocol/sync.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

namespace {

void SkipEffects(QoPacket& in) {
    uint8_t count = 0;
    in << count;
    for (int i = 0; i < count; ++i) CEffectInstance().SerializeAppearance(in);
}

}  // namespace

CGameCreature* FindFighter(uint32_t id) {
    const CMap* map = GetOrvikHero() ? GetOrvikHero()->GetMap() : nullptr;
    return map ? map->FindCreById(id) : nullptr;
}

int CGameSystemSyncClt::RC_ActionBegin(QoPacket& in) {
    constexpr float kLargestDrift = 100;
    uint32_t id = 0;
    int16_t x = 0;
    char* block = nullptr;
    int length = 0;
    (in << id << x).ReadBinary(block, length);
    if (in.IsError()) return kUnreadable;
    CGameCreature* creature = GetOrvikHero() ? World()->FindCreature(id) : nullptr;
    if (!creature || length == 0) return kHandled;

    QoPacket action;
    action.BeginRead(block, length);
    if (creature == GetOrvikHero()) {
        BeginForServer(*GetOrvikHero(), action, block[0]);
    } else {
        if (std::fabs(creature->position.x - x) > kLargestDrift) creature->SetPosition(x);
        creature->Action().Serialize(action);
    }
    return kHandled;
}

int CGameSystemSyncClt::RC_ActionUpdate(QoPacket& in) {
    uint32_t id = 0;
    int16_t x = 0;
    if ((in << id << x).IsError()) return kUnreadable;
    CGameCreature* creature = GetOrvikHero() ? World()->FindCreature(id) : nullptr;
    if (creature) creature->Action().UpdateMoveTo(x);
    return kHandled;
}

int CGameSystemSyncClt::RC_Position(QoPacket& in) {
    uint32_t id = 0;
    int32_t x = 0;
    if ((in << id << x).IsError()) return kUnreadable;
    if (CGameCreature* creature = World()->FindCreature(id)) {
        creature->SetPosition(static_cast<float>(x));
        Broadcast(EVENT_SYSC_POSITION, creature, creature->position.x);
    }
    return kHandled;
}

int CGameSystemSyncClt::RC_CreatureDie(QoPacket& in) {
    uint32_t id = 0;
    uint32_t killerId = 0;
    uint8_t reason = 0;
    if ((in << id << killerId << reason).IsError()) return kUnreadable;
    CGameCreature* creature = FindFighter(id);
    if (!creature || creature->IsDead()) return kHandled;
    creature->data.hp = 0;
    creature->Die(FindFighter(killerId), reason);
    return kHandled;
}

int CGameSystemSyncClt::RC_CreatureRevive(QoPacket& in) {
    uint32_t id = 0;
    uint32_t reviverId = 0;
    float hpRate = 0;
    int16_t x = 0;
    if ((in << id << reviverId << hpRate << x).IsError()) return kUnreadable;
    if (CGameCreature* creature = FindFighter(id)) creature->Revive(FindFighter(reviverId), hpRate);
    if (CGameCreature* creature = FindFighter(id)) creature->SetPosition(x);
    return kHandled;
}

int CGameSystemSyncClt::RC_ShownAttributes(QoPacket& in) {
    enum : int16_t { kKeepAlive = 1, kMaxHp = 2, kMoveSpeed = 4 };
    int16_t flags = 0;
    uint32_t id = 0;
    uint8_t keepAlive = 0;
    int32_t maxHp = 0;
    int32_t moveSpeed = 0;
    in << flags << id;
    if (flags & kKeepAlive) in << keepAlive;
    if (flags & kMaxHp) in << maxHp;
    if (flags & kMoveSpeed) in << moveSpeed;
    if (in.IsError()) return kUnreadable;
    CGameCreature* creature = World()->FindCreature(id);
    if (!creature) return kHandled;

    if (flags & kKeepAlive) creature->traits.keepAlive = keepAlive;
    if (flags & kMaxHp) creature->data[kAttrMaxHp].additions = maxHp;
    if (flags & kMoveSpeed) creature->data[kAttrMoveSpeed].additions = moveSpeed;
    creature->OnShowAttribChanged(flags);
    return kHandled;
}

// The hero's own effects come through the skill system, with their times.
int CGameSystemSyncClt::RC_Effects(QoPacket& in) {
    uint32_t id = 0;
    if (!in.ReadUint(id)) return kUnreadable;
    const CGameNpc* npc = ObjectCast<CGameNpc>(World()->FindCreature(id));
    if (npc && npc != GetOrvikHero()) {
        npc->Effects().SerializeAppearance(in);
    } else {
        SkipEffects(in);
    }
    return in.IsError() ? kUnreadable : kHandled;
}

int CGameSystemSyncClt::RC_SpecialState(QoPacket& in) {
    int16_t states = 0;
    if (!in.ReadShort(states)) return kUnreadable;
    if (CGameNpc* hero = GetOrvikHero()) hero->State_FromShort(states);
    return kHandled;
}

int CGameSystemSyncClt::RC_Fury(QoPacket& in) {
    uint32_t id = 0;
    int32_t change = 0;
    if ((in << id << change).IsError()) return kUnreadable;
    CGameCreature* creature = World()->FindCreature(id);
    if (!creature) return kHandled;
    creature->data.fury = std::clamp(WrapAdd(creature->data.fury, change), 0, CGameCreature::kMaxFury);
    creature->OnFuryUpdate(change);
    return kHandled;
}

int CGameSystemSyncClt::RC_MapBackground(QoPacket& in) {
    std::string sheet;
    std::string frame;
    uint32_t durationMs = 0;
    if ((in << sheet << frame << durationMs).IsError()) return kUnreadable;
    Broadcast(EVENT_SYSC_CHANGE_BACK_MAP, static_cast<CMap*>(nullptr), sheet.c_str(), frame.c_str(), durationMs);
    return kHandled;
}

int CGameSystemSyncClt::RC_ModelRate(QoPacket& in) {
    uint32_t id = 0;
    float rate = 0;
    float growTime = 0;
    float shrinkTime = 0;
    uint32_t durationMs = 0;
    if ((in << id << rate << growTime << shrinkTime << durationMs).IsError()) return kUnreadable;
    Broadcast(EVENT_SYSC_CHANGE_MODEL_RATE, id, static_cast<CMap*>(nullptr), rate, durationMs, growTime, shrinkTime);
    return kHandled;
}
