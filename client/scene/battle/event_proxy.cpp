/*
 * Translates events of the battle model into calls on one battle scene. The constructor subscribes
 * the handlers below, and from then on the model's broadcasts drive them. Poses, model size and
 * shaders go straight to the creature's figure, which is looked up by id. Damages, deaths, effects
 * and new missiles go to Held(), which may keep them until the blow lands.
 */
#include "client/scene/battle/event_proxy.h"

#include "client/scene/battle/big_skills.h"
#include "client/scene/battle/damage_numbers.h"
#include "client/scene/battle/display_action.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/held_events.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/npc_shaders.h"
#include "client/scene/battle/track_missile.h"
#include "common/battle/round/round_fight.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/missile.h"
#include "common/expr/formula_events.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"

CMapSceneEventProxy::CMapSceneEventProxy(CMapScene& scene) : m_scene(scene) {
    using Self = CMapSceneEventProxy;
    Listen(EVENT_CRE_ENTERMAP, this, &Self::OnEnterMap);
    Listen(EVENT_CRE_LEAVEMAP, this, &Self::OnLeaveMap);
    Listen(EVENT_CRE_ACTION_BEGIN, this, &Self::OnActionBegin);
    Listen(EVENT_CRE_ACTION_END, this, &Self::OnActionEnd);
    Listen(EVENT_RELEASE_DAMAGELIST, this, &Self::OnDamageList);
    Listen(EVENT_CRE_DIE, this, &Self::OnDie);
    Listen(EVENT_CRE_REVIVE, this, &Self::OnRevive);
    Listen(EVENT_SKILL_EFFECT_ADDED, this, &Self::OnEffectAdded);
    Listen(EVENT_SKILL_EFFECT_REMOVED, this, &Self::OnEffectRemoved);
    Listen(EVENT_FLY_ADDED, this, &Self::OnFlyAdded);
    Listen(EVENT_FLY_DEL, this, &Self::OnFlyDeleted);
    Listen(EVENT_FLY_END, this, &Self::OnFlyEnd);
    Listen(EVENT_USE_BIG_SKILL, this, &Self::OnBigSkill);
    Listen(EVENT_SYSC_CHANGE_BACK_MAP, this, &Self::OnBackdrop);
    Listen(EVENT_SYSC_CHANGE_MODEL_RATE, this, &Self::OnModelRate);
    Listen(EVENT_ROUND_FIGHT_SHOW_DMG, this, &Self::OnReplayedDamage);
    Listen(EVENT_NPC_SHADER, this, &Self::OnShader);
}

void CMapSceneEventProxy::OnEnterMap(CGameCreature* creature, CMap* map, bool boss) {
    CGameNpc* npc = ObjectCast<CGameNpc>(creature);
    // The event may concern another map, so the scene takes in only creatures that enter its own.
    // A creature that isn't a CGameNpc is left out too.
    if (npc && map && map == m_scene.GetMap()) m_scene.AddCreature(*npc, boss);
}

void CMapSceneEventProxy::OnLeaveMap(CGameCreature* creature, CMap* /*map*/) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(creature);
    if (npc) m_scene.RemoveCreature(npc->GetObjId(), npc->side);
}

void CMapSceneEventProxy::OnActionBegin(CGameCreature* creature, CAction* action) {
    CDisplayNpc* figure = creature && action ? m_scene.FindCreature(creature->GetObjId()) : nullptr;
    // A figure that is casting a big skill gets no other action in between, and an action that
    // isn't running is not displayed.
    if (!figure || !action->running || m_scene.BigSkills().IsCasting(creature->GetObjId())) return;
    const CActionBeatenDown* slide = action->As<CActionBeatenDown>();
    // The cast gives null for other kinds of action, so "heavy" is read only from a beaten-down
    // one. A heavy slide and ACT_HitPos just play the "hit" pose; they add no action to the
    // figure.
    if (action->type == ACT_HitPos || (slide && slide->heavy)) {
        figure->PlayPose("hit", false, 1);
    } else if (auto shown = CDisplayAction::CreateFor(*action, m_scene, *figure)) {
        figure->AddAction(std::move(shown));
    }
}

void CMapSceneEventProxy::OnActionEnd(CGameCreature* creature, CAction* action) {
    CDisplayNpc* figure = creature && action ? m_scene.FindCreature(creature->GetObjId()) : nullptr;
    if (!figure) return;
    // ACT_Clear shuts the figure's action down. With any other type the figure is told what
    // follows.
    if (action->nextType == ACT_Clear) {
        figure->ShutdownAction();
    } else {
        figure->RemoveAction(action->nextType);
    }
}

void CMapSceneEventProxy::OnDamageList(EReleaseType /*kind*/, CGameCreature* attacker, const DamageList* damages) {
    // The kind of release plays no part: Held() sorts the damages by their missile id and reason.
    if (attacker && damages) m_scene.Held().AddDamages(*attacker, *damages);
}

void CMapSceneEventProxy::OnDie(CGameCreature* creature, CGameCreature* killer, uint8_t reason) {
    if (creature && m_scene.FindCreature(creature->GetObjId())) {
        // Any reason but 0 shows the death at once. With 0 it waits for the killer's blow, unless
        // there is no killer or the killer's current action is ACT_Lead.
        m_scene.Held().AddDeath(*creature, killer, reason != 0);
    }
}

void CMapSceneEventProxy::OnRevive(CGameCreature* creature) {
    CDisplayNpc* figure = creature ? m_scene.FindCreature(creature->GetObjId()) : nullptr;
    if (!figure) return;
    // A death that is still held would otherwise be shown after the wait and make the living
    // figure die again.
    m_scene.Held().DropDeath(creature->GetObjId());
    figure->Revive();
}

void CMapSceneEventProxy::OnEffectAdded(CGameCreature* creature, CEffectInstance* effect, int reason,
                                        bool replacedItself) {
    if (!creature || !effect || replacedItself || !m_scene.FindCreature(creature->GetObjId())) return;
    // Only an effect that comes with a skill's damage waits for the blow. With any other reason
    // its buff appears immediately.
    m_scene.Held().AddBuff(creature->GetObjId(), *effect, reason == kDamageBySkill);
}

void CMapSceneEventProxy::OnEffectRemoved(CGameCreature* creature, uint32_t effectId) {
    CDisplayNpc* figure = creature ? m_scene.FindCreature(creature->GetObjId()) : nullptr;
    if (!figure) return;
    // The effect may still be held or already be on the figure, so it is removed from both.
    // Otherwise a held buff could appear after its effect has ended.
    m_scene.Held().DropBuff(creature->GetObjId(), effectId);
    figure->ShutdownBuff(static_cast<int>(effectId));
}

void CMapSceneEventProxy::OnFlyAdded(CGameCreature* creature, SFlyInstance* fly) {
    if (creature && fly) m_scene.Held().AddFly(*creature, *fly);
}

void CMapSceneEventProxy::OnFlyDeleted(CGameCreature* creature, SFlyInstance* fly) {
    // A missile that is deleted while it is still held gets shown now, with the damages collected
    // for it. Later the model couldn't find it by its id, and ShowFlies would drop it.
    if (creature && fly) m_scene.Held().ReleaseFly(creature->GetObjId(), *fly);
}

void CMapSceneEventProxy::OnFlyEnd(CGameCreature* creature, SFlyInstance* fly) {
    // This concerns a missile that is already on the screen. One that is still held isn't found
    // here, and nothing happens.
    CTrackMissile* missile = creature && fly ? m_scene.FindMissile(creature->GetObjId(), fly->id) : nullptr;
    if (missile) missile->SetEnded(fly->deleteMode == SFlyInstance::kDeleteAtOnce);
}

void CMapSceneEventProxy::OnBigSkill(CGameCreature* creature, CSkillInstance* skill) {
    if (creature && skill) m_scene.BigSkills().AddBigSkill(*creature, *skill);
}

// A server names no map: it means the map on which the player is.
void CMapSceneEventProxy::OnBackdrop(CMap* map, const char* sheet, const char* frame, int32_t ms) {
    if (sheet && frame && (!map || map == m_scene.GetMap())) m_scene.ChangeBackForTime(sheet, frame, ms);
}

void CMapSceneEventProxy::OnModelRate(uint32_t creatureId, CMap* /*map*/, float rate, int32_t ms, float growSeconds,
                                      float shrinkSeconds) {
    if (CDisplayNpc* figure = m_scene.FindCreature(creatureId)) {
        figure->ChangeModelRate(rate, ms, growSeconds, shrinkSeconds);
    }
}

void CMapSceneEventProxy::OnShader(CGameCreature* creature, bool added, int32_t type, int32_t value, float first,
                                   float second) {
    CDisplayNpc* figure = creature ? m_scene.FindCreature(creature->GetObjId()) : nullptr;
    if (!figure) return;
    const SNpcShader shader{type, value, first, second};
    // Removing takes the same four values as adding, so both events must describe the shader
    // alike.
    added ? figure->Shaders().Add(shader) : figure->Shaders().Remove(shader);
}

void CMapSceneEventProxy::OnReplayedDamage(CGameCreature* creature, const SDamageData* damage) {
    // This goes around Held(): a replayed damage appears at once and waits for no blow.
    if (creature && damage) ShowDamage(m_scene, creature->GetObjId(), *damage);
}
