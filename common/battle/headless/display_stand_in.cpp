/*
 * Reacts to two battle events on behalf of one map. An ultimate is only noted when its event
 * arrives, and Tick casts it later through the skill operator. Damages are handled at once, within
 * the broadcast. The two paths share nothing but the map, which must outlive this object.
 */
#include "common/battle/headless/display_stand_in.h"

#include <utility>

#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/round/round_fight.h"
#include "common/battle/round/round_fighter.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"

CDisplayStandIn::CDisplayStandIn(const CMap& map) : m_map(map) {
    Listen(EVENT_USE_BIG_SKILL, this, &CDisplayStandIn::OnBigSkill);
    Listen(EVENT_RELEASE_DAMAGELIST, this, &CDisplayStandIn::OnDamageList);
}

void CDisplayStandIn::OnBigSkill(CGameCreature* caster, CSkillInstance* skill) {
    // The events arrive for every map, so those of other fights must be filtered out.
    if (caster->GetMap() != &m_map) return;
    // The id is kept instead of the pointer, because the caster may be gone by the next Tick.
    m_casterIds.push_back(caster->GetObjId());
    SExprContent content(caster);
    content.skill = skill;
    // These statements run now, ahead of the cast itself.
    GameExpr()->ExecuteExprList(skill->GetSkillClass()->param.statements[kBeforeLoadingSelf], content);
}

void CDisplayStandIn::Tick() {
    // The list is emptied before the first cast, so an ultimate that is announced during the loop
    // waits for the next Tick and doesn't disturb the iteration.
    for (const uint32_t id : std::exchange(m_casterIds, {})) CastBigSkill(id);
}

void CDisplayStandIn::CastBigSkill(uint32_t casterId) const {
    CGameNpc* caster = ObjectCast<CGameNpc>(m_map.FindCreById(casterId));
    if (!caster) return;
    // The pending id is cleared before the checks below, so a caster that is dead or finds no
    // target doesn't go on waiting.
    CSkillInstance* skill = caster->Skills().FindSkill(std::exchange(caster->pendingSkillId, 0));
    SGameTarget target;
    if (caster->IsDead() || !ReturnTarget(caster, skill, target)) return;
    SkillSystem_Shared()->GetOperator()->StartRelease(*caster, *skill, target);
}

void CDisplayStandIn::OnDamageList(EReleaseType /*kind*/, CGameCreature* source, const DamageList* damages) {
    if (!source || source->GetMap() != &m_map) return;
    for (const SDamageData& damage : *damages) {
        CGameCreature* victim = m_map.FindCreById(damage.creatureId);
        if (!victim) continue;
        const RoundFightNpc* fighter = victim->GetRoundAI();
        if (fighter && fighter->GetRoom().GetMode() == RoundFightInfo::kLive) {
            fighter->GetRoom().AddDmg(*fighter, damage);
        }
        // Damage by an effect causes no reaction here, though a live lane fight still records it
        // above.
        if (damage.GetReason() == kDamageBySkill) victim->Action().OnAction(source->GetObjId());
    }
}
