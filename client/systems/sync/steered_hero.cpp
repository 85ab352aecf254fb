// The client's side of common/protocol/steering.h: what it reports about the hero that the player steers, and how it
// applies the servers' decisions.

#include "common/protocol/steering.h"

#include "client/core/requests.h"
#include "client/systems/sync/sync_system.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"

namespace {

// An action of the hero itself, not one that the server has caused.
bool IsReported(const CGameCreature* creature, const CAction& action) {
    return creature->IsInServerWar() && creature == GetOrvikHero() && action.running &&
           action.id < CAction::kFirstServerId;
}

// The player has made the hero walk before this part of a cast was known here.
bool IsOutrun(const CGameNpc& hero, char begun) {
    const CAction* current = hero.Action().GetCurAction();
    const bool isCast = begun == ACT_PrePose || begun == ACT_Lead || begun == ACT_Launch;
    return isCast && current && current->type == ACT_MoveTo && IsReported(&hero, *current);
}

}  // namespace

void CGameSystemSyncClt::Event_CreActionBegin(CGameCreature* creature, CAction* action) {
    if (!IsReported(creature, *action)) return;
    const std::optional<int16_t> goal = std::exchange(m_earlyGoal, std::nullopt);
    if (const auto* move = action->As<CActionMoveTo>()) {
        Ask(c2s_sync::kMoveBegin, move->direction, action->id);
        if (goal) Ask(c2s_sync::kMoveUpdate, *goal);
    } else if (const auto* play = action->As<CActionPlayPose>()) {
        Ask(c2s_sync::kPoseBegin, play->pose, play->loop, action->id);
    } else if (action->type == ACT_Clear) {
        Ask(c2s_sync::kIdleBegin, action->id);
    }
}

// A tap on the stick begins a walk and ends it before the next tick.
void CGameSystemSyncClt::Event_CreActionUpdate(CGameCreature* creature, CAction* action) {
    const auto* move = action->As<CActionMoveTo>();
    if (!move || !IsReported(creature, *move)) return;
    if (!move->initialised) {
        m_earlyGoal = move->targetX;
    } else {
        Ask(c2s_sync::kMoveUpdate, move->targetX);
    }
}

// Any other action that replaces a walk reports itself.
void CGameSystemSyncClt::Event_CreActionEnd(CGameCreature* creature, CAction* action) {
    if (action->type != ACT_MoveTo || !IsReported(creature, *action)) return;
    const EAction next = action->nextType;
    const bool isStopped = next == ACT_Clear || next == ACT_BeatenDown || next == ACT_HitPos;
    if (!action->initialised) {
        m_earlyGoal.reset();
    } else if (isStopped) {
        Ask(c2s_sync::kMoveUpdate, static_cast<int16_t>(creature->GetPosX()));
    }
}

void CGameSystemSyncClt::BeginForServer(CGameNpc& hero, qo_lib::QoPacket& action, char type) {
    if (IsOutrun(hero, type)) return;
    hero.Action().Serialize(action);
    // Its report confirms the halt, so nothing may replace it before its first tick.
    if (hero.Action().GetCurActionId() == kHaltId) hero.Action().Tick(0);
}
