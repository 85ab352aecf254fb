/*
 * Loads the skill and effect tables, builds instances from their rows, and lets creature actions
 * break off skills. Init fills the tables, so instances can be created only after it; Exit drops
 * them again. Both tables sit in one shared block, and each instance made here keeps that block
 * alive through its row pointer. The two action listeners pass walking and hit reactions on to the
 * operator and to the creature's own skill container.
 */
#include "common/battle/skill/skill_system.h"

#include <algorithm>

#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_tables.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/skill.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

QO_DEFINE_ABSTRACT_CLASS(CGsSkill, CGameSystemImp)

struct CGsSkill::STables {
    std::unique_ptr<CGameResTableSkill> skills;
    std::unique_ptr<CGameResTableEffect> effects;
};

CGsSkill* SkillSystem_Shared() {
    return FindSystem<CGsSkill>(kSkillSystemName);
}

CGsSkill::CGsSkill() : m_tables(std::make_shared<STables>()) {
}

CGsSkill::~CGsSkill() = default;

bool CGsSkill::Init(const qo_lib::QoIni& /*config*/) {
    // The tables come first, so a failed load returns before there is an operator or a listener.
    if (!LoadResource()) return false;
    m_operator = std::make_unique<CSkillOperator_Clt>();
    Listen(EVENT_CRE_ACTION_BEGIN, this, &CGsSkill::OnActionBegin);
    Listen(EVENT_CRE_ACTION_END, this, &CGsSkill::OnActionEnd);
    return m_operator->Init();
}

bool CGsSkill::LoadResource() {
    return LoadTable(m_tables->skills, "skill.csv", ETexts::kTranslated, "初始化 [Skill] 表格出错") &&
           LoadTable(m_tables->effects, "effect.csv", ETexts::kTranslated, "初始化 [Effect] 表格出错");
}

void CGsSkill::Tick(uint32_t elapsedMs) {
    const CGameNpc* hero = GetOrvikHero();
    if (!hero) return;
    for (const auto& effect : hero->Effects().GetEffects()) {
        // Subtracting the smaller value keeps the unsigned time from wrapping: with 30 left and 50
        // elapsed, 30 is subtracted and 0 remains. An effect that reaches 0 is not removed here.
        effect->remainingTime -= std::min(effect->remainingTime, elapsedMs);
    }
}

void CGsSkill::Exit() {
    m_operator.reset();
    // The old block lives on while an instance still shares it. The system gets a new empty block
    // instead of null, because the lookups dereference m_tables without a check.
    m_tables = std::make_shared<STables>();
}

const CSkillClass* CGsSkill::GetSkillClass(uint32_t id) const {
    return FindRow(m_tables->skills, id);
}

const CEffectClass* CGsSkill::GetEffectClass(uint32_t id) const {
    return FindRow(m_tables->effects, id);
}

const std::vector<const CSkillClass*>& CGsSkill::GetSkillClasses() const {
    return AllRows(m_tables->skills);
}

const std::vector<const CEffectClass*>& CGsSkill::GetEffectClasses() const {
    return AllRows(m_tables->effects);
}

std::shared_ptr<const CSkillClass> CGsSkill::ShareSkillClass(uint32_t id) const {
    // This pointer shares ownership of the whole table block but points to a single row. For an
    // unknown id it holds the block and still compares as null, which is what CreateSkill and
    // CreateEffect test.
    return {m_tables, GetSkillClass(id)};
}

std::shared_ptr<const CEffectClass> CGsSkill::ShareEffectClass(uint32_t id) const {
    return {m_tables, GetEffectClass(id)};
}

std::unique_ptr<CSkillInstance> CGsSkill::CreateSkill(uint32_t id, int level) const {
    auto row = ShareSkillClass(id);
    if (!row) return nullptr;
    auto skill = std::make_unique<CSkillInstance>();
    // Loaded ids end at 65534, so the cast to 16 bits loses nothing. The level has no such check:
    // it must lie within 0 to 255, as 256 would become 0.
    skill->id = static_cast<uint16_t>(id);
    skill->level = static_cast<uint8_t>(level);
    skill->m_class = std::move(row);
    return skill;
}

std::unique_ptr<CEffectInstance> CGsSkill::CreateEffect(uint32_t id, const CGameCreature* caster, int paramCount,
                                                        uint32_t param0, uint32_t param1) const {
    auto row = ShareEffectClass(id);
    if (!row) return nullptr;
    auto effect = std::make_unique<CEffectInstance>();
    effect->id = static_cast<uint16_t>(id);
    effect->remainingTriggers = row->triggerTotal;
    effect->m_class = std::move(row);
    if (caster) {
        effect->casterId = caster->GetObjId();
        effect->casterLevel = caster->data.GetEffectiveLevel();
    }
    // Any count other than 1 or 2 leaves both parameters as the new instance has them.
    if (paramCount == 1 || paramCount == 2) effect->params[0] = static_cast<int32_t>(param0);
    if (paramCount == 2) effect->params[1] = static_cast<int32_t>(param1);
    return effect;
}

std::unique_ptr<CEffectInstance> CGsSkill::CreateEffectFromMemPacket(qo_lib::QoPacket& in) const {
    if (!in.IsReading()) return nullptr;
    auto effect = std::make_unique<CEffectInstance>();
    if (!effect->Serialize(in) || !effect->GetEffectClass()) return nullptr;
    // Set after Serialize, so that the count starts from the table's total, as in CreateEffect.
    effect->remainingTriggers = effect->GetEffectClass()->triggerTotal;
    return effect;
}

void CGsSkill::OnActionBegin(CGameCreature* creature, CAction* action) {
    CGameNpc* npc = ObjectCast<CGameNpc>(creature);
    if (!npc || !action->running || !m_operator) return;
    const bool isLocal = !npc->FollowsServer();
    // Walking also cancels the skill of a hero that follows the server, but not that of other
    // creatures that do. Effects that end on moving are stopped only for local creatures.
    if (action->type == ACT_MoveTo && (isLocal || npc == GetOrvikHero())) {
        m_operator->StopUseSkill(npc, npc->Skills().GetUsingSkillId(), kResultCancelled);
        if (isLocal) npc->Effects().StopEffectsThat(&CEffectClass::endsOnMove);
    } else if (action->IsHitReaction() && isLocal) {
        // The stagger comes before the stop, so whatever reacts to the interrupted skill already
        // finds the creature unable to move or attack.
        npc->Skills().SetStaggering(true);
        m_operator->StopUseSkill(npc, npc->Skills().GetUsingSkillId(), kResultInterrupted);
    }
}

void CGsSkill::OnActionEnd(CGameCreature* creature, CAction* action) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(creature);
    // This also runs for creatures that follow the server. SetStaggering ignores a call that
    // changes nothing, so one that never staggered keeps its states as they are.
    if (npc && action->IsHitReaction()) npc->Skills().SetStaggering(false);
}
