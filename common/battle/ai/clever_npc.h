#pragma once

#include "common/battle/ai/common_npc.h"

// The kind "clever". It fights while it patrols: first with its ultimate, then with its other skills, each at the
// target that its row asks for. When there is nothing better, it attacks the nearest foe.
class CAICleverNpc : public CAICommonNpc {
public:
    using CAICommonNpc::CAICommonNpc;

    void AttackMode(CGameCreature& target, bool skillsOnly) override;  // only knows the normal attack

private:
    void ExecuteStatePatrol() override;
    CSkillInstance* CheckSkill(SGameTarget& target, bool big);
    bool CanUse(CSkillInstance* skill, SGameTarget& target);
    bool TrySkill(const CGameCreature& enemy, bool big);
};
