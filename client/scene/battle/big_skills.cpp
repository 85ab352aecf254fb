/*
 * Runs the ultimates' animation as a group. AddBigSkill enters a caster and stops time for the
 * first one, Tick counts the preparation, and RemoveBigSkill moves a finished caster to the
 * waiting list. When the last has finished, Cancel restores time and figures, and only then are
 * the waiting skills released.
 */
#include "client/scene/battle/big_skills.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/map_scene.h"
#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "engine/tree/layer.h"

using namespace engine;

namespace {

constexpr int kShadeZ = 1000;
constexpr int kShadeTag = 10016;
constexpr Color kShade{0, 0, 0, 120};

}  // namespace

void CBigSkills::AddBigSkill(CGameCreature& caster, CSkillInstance& skill) {
    const uint32_t id = caster.GetObjId();
    const CGameNpc* npc = ObjectCast<CGameNpc>(&caster);
    if (!npc || !m_scene.FindCreature(id)) return;
    // A negative time becomes 0 before the cast, since as an unsigned number it would be huge and
    // the caster would hardly ever be ready.
    const SBigSkillInfo info{0, static_cast<uint32_t>(std::max(0, npc->Skills().UseSkill_PreTime(&skill))), skill.id};
    // The result is false if the caster is already shown: its entry now has the new skill and
    // starts again from 0, but the steps below don't run twice.
    if (!m_shown.insert_or_assign(id, info).second) return;

    // Only the group's first caster gets past this, so there is one shade and one pause for all.
    if (!std::exchange(m_pausesTime, true)) {
        App()->Clocks().SetSkillPause(true);
        Darken(true);
        m_scene.ForEachFigure([](CDisplayNpc& figure) { figure.SetHalt(CDisplayNpc::kHaltBigSkill, true); });
    }

    const SReleaseParam& param = skill.GetSkillClass()->param;
    SExprContent content(&caster);
    content.skill = &skill;
    GameExpr()->ExecuteExprList(param.statements[kBeforeLoadingSelf], content);

    // The statements may have changed the scene, so the figure is looked up only now. If it is
    // gone, an entry left in m_shown is removed by the next Tick.
    CDisplayNpc* figure = m_scene.FindCreature(id);
    if (!figure) return;
    // The halt above struck every figure, or came with an earlier caster; this one has to move.
    figure->SetHalt(CDisplayNpc::kHaltBigSkill, false);
    figure->SetEnlarged(true);
    const SPhaseLook& look = param.startLook;
    figure->PlayPose(look.pose, false, 1);
    figure->AddEffect(look.effect, false, look.link, true);
    if (!look.music.empty()) App()->Sound().PlayEffectMusic(look.music);
}

void CBigSkills::Tick(uint32_t ms) {
    for (auto at = m_shown.begin(); at != m_shown.end();) {
        const uint32_t id = at->first;
        CDisplayNpc* figure = m_scene.FindCreature(id);
        at->second.elapsed += ms;
        const bool ready = at->second.elapsed >= at->second.preTime;
        // Moves the caster's figure with the real time that passes during the pause.
        if (figure) figure->Tick(ms);
        if (!figure || ready) RemoveBigSkill(id);
        // The removal erases the entry and may clear the whole map or start new skills, so the old
        // iterator can't be used. The search by id works even when that entry is gone.
        at = m_shown.upper_bound(id);
    }
}

// With casters 3 and 7 that need 500 and 900 ms from the same start, 3 waits from 500 on, and both
// are released at 900, in the order in which they finished.
void CBigSkills::RemoveBigSkill(uint32_t casterId) {
    const auto shown = m_shown.find(casterId);
    if (shown == m_shown.end()) return;
    m_waiting.emplace_back(casterId, shown->second.skillId);
    m_shown.erase(shown);
    if (!m_shown.empty()) return;

    // The list is taken out first because Cancel clears it. Cancel comes before the releases, so
    // that a release which adds a new ultimate meets an empty state.
    const auto waiting = std::exchange(m_waiting, {});
    Cancel();
    for (const auto& [id, skillId] : waiting) Release(id, skillId);
}

// Drops waiting skills without releasing them. A repeated call ends at the flag and leaves clocks
// and figures alone.
void CBigSkills::Cancel() {
    m_shown.clear();
    m_waiting.clear();
    if (!std::exchange(m_pausesTime, false)) return;
    if (App()) App()->Clocks().SetSkillPause(false);
    Darken(false);
    m_scene.ForEachFigure([](CDisplayNpc& figure) {
        figure.SetHalt(CDisplayNpc::kHaltBigSkill, false);
        figure.SetEnlarged(false);
    });
}

void CBigSkills::Darken(bool on) const {
    Node& layer = m_scene.CreatureLayer();
    if (on) {
        layer.Add(create<ColorLayer>(kShade), kShadeZ, kShadeTag);
    } else {
        layer.RemoveChild(kShadeTag);
    }
}

// The caster may have died or left, and the skill may have lost its last target.
void CBigSkills::Release(uint32_t casterId, uint32_t skillId) const {
    const CMap* map = m_scene.GetMap();
    CGameNpc* caster = map ? ObjectCast<CGameNpc>(map->FindCreById(casterId)) : nullptr;
    if (!caster) return;
    // Cleared before the checks, so that a caster whose skill can't be released isn't left with a
    // pending one.
    caster->pendingSkillId = 0;
    CSkillInstance* skill = caster->Skills().FindSkill(skillId);
    SGameTarget target;
    if (!skill || caster->IsDead() || !ReturnTarget(caster, skill, target)) return;
    SkillSystem_Shared()->GetOperator()->StartRelease(*caster, *skill, target);
}
