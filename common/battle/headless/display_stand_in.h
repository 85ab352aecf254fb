#pragma once

#include <vector>

#include "common/battle/release/release_action.h"

class CMap;

// Does for the creatures of one map what the rules leave to a battle scene, without taking any time for it: it casts
// the big skills that wait for their show, lets hits make their victims flinch and slide, and has a lane fight's
// damages recorded.
//
// A map has this or a scene, never both.
class CDisplayStandIn : public qo_lib::QoObject {
public:
    explicit CDisplayStandIn(const CMap& map);

    void Tick();  // after each of the world's

private:
    void OnBigSkill(CGameCreature* caster, CSkillInstance* skill);
    void OnDamageList(EReleaseType kind, CGameCreature* source, const DamageList* damages);
    void CastBigSkill(uint32_t casterId) const;

    const CMap& m_map;
    std::vector<uint32_t> m_casterIds;
};
