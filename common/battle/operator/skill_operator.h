#pragma once

#include <memory>

#include "common/battle/release/release_action.h"
#include "common/world/game_object.h"

class CGameNpc;
struct SFlyInstance;

// The only way to cast a skill, both for the AI and for the battle screen.
class ISkillOperator : public CGameObject {
public:
    // With "check", a skill that can't be used now is refused. An ultimate in a local fight only becomes the npc's
    // pending skill: the listener of EVENT_USE_BIG_SKILL clears it and starts the release when the animation is over.
    virtual bool UseSkill(CGameNpc* npc, CSkillInstance* skill, const SGameTarget& target, bool check) = 0;
};

// Applies the battle rules by listening to releases, effects, missiles and creatures.
//
// In a local fight it computes everything: poses, costs, missiles, hits, knock-backs, triggers and fury. In a server's
// fight it only sets the poses, reports the skills that the player uses and keeps their phases in step with the server.
class CSkillOperator_Clt : public ISkillOperator {
    QO_CLASS(CSkillOperator_Clt)

public:
    bool Init();

    bool UseSkill(CGameNpc* npc, CSkillInstance* skill, const SGameTarget& target, bool check) override;
    // only refused when the creature isn't on a map
    bool StartRelease(CGameNpc& npc, CSkillInstance& skill, const SGameTarget& target);
    bool CheckUseSkill(CGameNpc* npc, CSkillInstance* skill, const SGameTarget& target, int tolerance, int slack);
    bool StopUseSkill(CGameNpc* npc, uint32_t id, EReleaseResult result);
    bool StopUseSkill(EReleaseResult result);  // of the player's hero in a server's fight

    bool AddEffect(CGameNpc* npc, std::unique_ptr<CEffectInstance> effect, EDamageReason reason);
    bool RemoveEffect(CGameNpc* npc, uint32_t id);

    // The hero's next phase begins when its own time is over and the server has allowed it, in either order.
    void AllowNextPhase(EReleaseType mode);
    void _Do_ReleaseAction(EReleaseType mode);

private:
    void OnPreActBegin(CReleaseAction* release);
    void OnPreActEnd();
    void OnLoadingBegin(CReleaseAction* release);
    void OnLoadingEnd(CReleaseAction* release, CGameCreature* caster);
    void OnLaunchBegin(CReleaseAction* release, CGameCreature* caster);
    void OnUseBegin(CGameCreature* owner, uint32_t id);
    void OnUseEnd(CGameCreature* owner, uint32_t id, EReleaseResult result);
    void OnEffectRemoved(CGameCreature* holder);
    void OnEffectAdded(CGameCreature* holder, CEffectInstance* effect);
    void OnFlyEffect(CReleaseAction* release, CGameCreature* caster);
    void OnHit(CReleaseAction* release, CGameCreature* caster, uint32_t id, CGameCreature* target);
    void OnDamageList(EReleaseType kind, CGameCreature* source, const DamageList* damages);
    void OnDie(CGameCreature* dead, CGameCreature* killer);
    void OnAttack(CGameCreature* attacker);
    void OnBeAttacked(CGameCreature* victim);
    void OnFlyHit(SFlyInstance* missile, const SGameTarget* target);
    void OnMapChanged(CGameCreature* creature, int change);

    bool m_serverPhaseOver = false;
    bool m_localPhaseOver = false;
    uint8_t m_hittingFlyId = 0;  // while the hit of a missile is computed
    float m_heavyHitRate = 0;    // a creature that loses this share of its hit points flinches
};
