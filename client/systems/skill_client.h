#pragma once

#include "common/battle/skill/skill_system.h"

struct SGameTarget;

// The skill system of the client. In a fight that the server runs it reports what the player's hero casts, and plays
// back what the server says of phases, effects, hits and missiles.
class CGsSkillClt : public CGsSkill {
    QO_CLASS(CGsSkillClt)

public:
    bool Init(const qo_lib::QoIni& config) override;

    bool IsUsePending() const { return m_usePending; }  // the server has begun a use of the hero's, and not ended it

private:
    void OnUseReport(CGameCreature* caster, uint32_t skillId, uint8_t actionId, const SGameTarget* target);

    int RC_UseBegin(qo_lib::QoPacket& in);
    int RC_UseEnd(qo_lib::QoPacket& in);
    template <unsigned kSteps>
    int RC_Phase(qo_lib::QoPacket& in);
    int RC_PreActPlayBack(qo_lib::QoPacket& in);
    int RC_Bonus(qo_lib::QoPacket& in);
    int RC_EffectAdded(qo_lib::QoPacket& in);
    int RC_EffectRemoved(qo_lib::QoPacket& in);
    int RC_DamageList(qo_lib::QoPacket& in);
    int RC_FlyAdded(qo_lib::QoPacket& in);
    int RC_FlyDelete(qo_lib::QoPacket& in);
    int RC_FlyEnd(qo_lib::QoPacket& in);

    bool m_usePending = false;
};

CGsSkillClt* SkillSystem();  // null without a world
