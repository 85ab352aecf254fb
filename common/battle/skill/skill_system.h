#pragma once

#include <memory>
#include <vector>

#include "common/world/game_system.h"

class CAction;
class CEffectInstance;
class CGameCreature;
class CSkillInstance;
class CSkillOperator_Clt;
struct CEffectClass;
struct CSkillClass;

// The game system "skill": it owns the tables of skills and effects and creates their instances. It also owns the
// operator that casts skills and computes their hits, and lets walking and staggering interrupt other actions.
class CGsSkill : public CGameSystemImp {
    QO_CLASS(CGsSkill)

public:
    CGsSkill();
    ~CGsSkill() override;

    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override;
    void Exit() override;

    CSkillOperator_Clt* GetOperator() const { return m_operator.get(); }  // null before Init and after Exit

    const CSkillClass* GetSkillClass(uint32_t id) const;
    const CEffectClass* GetEffectClass(uint32_t id) const;
    const std::vector<const CSkillClass*>& GetSkillClasses() const;
    const std::vector<const CEffectClass*>& GetEffectClasses() const;
    // The same rows, for users that may outlive the system.
    std::shared_ptr<const CSkillClass> ShareSkillClass(uint32_t id) const;
    std::shared_ptr<const CEffectClass> ShareEffectClass(uint32_t id) const;

    // Null for an id that isn't in the table.
    std::unique_ptr<CSkillInstance> CreateSkill(uint32_t id, int level = 1) const;
    std::unique_ptr<CEffectInstance> CreateEffect(uint32_t id, const CGameCreature* caster, int paramCount = 0,
                                                  uint32_t param0 = 0, uint32_t param1 = 0) const;
    std::unique_ptr<CEffectInstance> CreateEffectFromMemPacket(qo_lib::QoPacket& in) const;

private:
    struct STables;

    bool LoadResource();
    void OnActionBegin(CGameCreature* creature, CAction* action);
    void OnActionEnd(CGameCreature* creature, CAction* action);

    std::shared_ptr<STables> m_tables;
    std::unique_ptr<CSkillOperator_Clt> m_operator;
};

CGsSkill* SkillSystem_Shared();  // null without a world
