#pragma once

#include <memory>
#include <string>

#include "common/battle/release/release_param.h"
#include "qo_lib/object.h"

// One row of "skill.csv".
struct CSkillClass {
    int id = 0;
    qo_lib::QoExpr* maxLevel = nullptr;
    std::string name;
    bool isPassive = true;
    bool isBig = false;
    ExprList addTmpAction;          // active while the creature has the skill
    ExprList enterBattleTmpAction;  // active while its owner is on a map
    SReleaseParam param;
    std::string desc;
    std::string intro;
    std::string icon;
    std::string useIcon;
};

// A skill that a creature has. Its level changes between the container's OnBeforeUpdateSkill and OnSkillUpdate.
class CSkillInstance : public qo_lib::QoObject {
    QO_CLASS(CSkillInstance)

public:
    void Reset();
    bool Serialize(qo_lib::QoPacket& packet);
    void AddSkillLevel();
    const CSkillClass* GetSkillClass() const;  // never null for a skill that the skill system has created

    CGameCreature* owner = nullptr;
    uint16_t id = 0;
    uint8_t level = 1;
    uint32_t coolDownEnd = 0;  // by the local clock, or the round of a lane fight; 0 when it is ready

private:
    friend class CGsSkill;

    // keeps the table in memory, because creatures may outlive the system
    mutable std::shared_ptr<const CSkillClass> m_class;
};
