#pragma once

#include "common/battle/ai/common_npc.h"

// The kind "clever". It fights while it patrols: its big skill first, then its other skills, each at the target that
// its row asks for, and the normal attack at the nearest foe when there is nothing better.
class CAICleverNpc : public CAICommonNpc {
public:
    using CAICommonNpc::CAICommonNpc;

    void AttackMode(CGameCreature& target, bool skillsOnly) override;  // knows the normal attack only

private:
    void ExecuteStatePatrol() override;
    CSkillInstance* CheckSkill(SGameTarget& target, bool big);
    bool CanUse(CSkillInstance* skill, SGameTarget& target);
    bool TrySkill(const CGameCreature& enemy, bool big);
};
