#pragma once

#include <vector>

#include "common/battle/release/release_action.h"

class CMap;

// Does what the rules leave to a battle scene, for the creatures of one map and without taking any time: it casts
// ultimates that wait for their animation, lets victims flinch and slide when they are hit, and records the damages of
// a lane fight.
//
// A map has either this or a scene, never both.
class CDisplayStandIn : public qo_lib::QoObject {
public:
    explicit CDisplayStandIn(const CMap& map);

    void Tick();  // after each tick of the world

private:
    void OnBigSkill(CGameCreature* caster, CSkillInstance* skill);
    void OnDamageList(EReleaseType kind, CGameCreature* source, const DamageList* damages);
    void CastBigSkill(uint32_t casterId) const;

    const CMap& m_map;
    std::vector<uint32_t> m_casterIds;
};
