#pragma once

#include "common/battle/skill/skill_system.h"
#include "common/protocol/skill.h"

// The skill system of the client. In a fight that the server runs it reports what the player's hero casts, and plays
// back what the server says of phases, effects, hits and missiles.
class CGsSkillClt : public CGsSkill {
    QO_CLASS(CGsSkillClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    bool IsUsePending() const { return m_usePending; }  // the server has begun a use of the hero's, and not ended it

private:
    void OnUseReport(CGameCreature* caster, uint32_t skillId, uint8_t actionId, const SGameTarget* target);

    void RC_UseBegin(uint16_t skillId);
    void RC_UseEnd(uint16_t skillId, uint8_t result);
    template <unsigned kSteps>
    void RC_Phase(uint8_t kind, uint16_t skillId);
    void RC_PreActPlayBack(uint16_t skillId, uint32_t runTime);
    void RC_Bonus(uint16_t skillId, const SReleaseUltra& bonus);
    void RC_EffectAdded(SSentEffect effect, EDamageReason reason, uint32_t);
    void RC_EffectRemoved(uint16_t effectId);
    void RC_DamageList(uint32_t sourceId, uint8_t kind, const SSentDamages& damages);
    void RC_FlyAdded(uint32_t creatureId, SFlyInstance missile);
    void RC_FlyDelete(uint32_t creatureId, uint8_t flyId, uint8_t mode);
    void RC_FlyEnd(uint32_t creatureId, uint8_t flyId);

    bool m_usePending = false;
};

CGsSkillClt* SkillSystem();  // null without a world
