// The skills of a creature: their slots, levels, bonuses and serial forms.

#include "common/battle/skill/skill_container.h"

#include <algorithm>
#include <utility>

#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/creature.h"
#include "common/model/creature/creature_events.h"
#include "qo_lib/packet.h"

QO_DEFINE_CLASS(CSkillContainer, qo_lib::QoObject, 0)

namespace {

// Version 1 has no talent level at its end. Saves are written as version 2.
constexpr uint8_t kSaveWithoutTalent = 1;
constexpr uint8_t kSaveVersion = 2;

}  // namespace

CSkillContainer::CSkillContainer(CGameCreature* owner) : m_owner(owner) {
    Listen(EVENT_CRE_LEAVEWORLD, this, &CSkillContainer::OnEvent_CreatureLeaveWorld);
}

CSkillContainer::~CSkillContainer() {
    const bool holdsSkill =
        std::any_of(m_skills.begin() + kFirstColorPlace, m_skills.end(), [](const auto& skill) { return !!skill; });
    if (holdsSkill || m_release) qo_lib::qoLog().Error("[CSkillContainer::~CSkillContainer] 未显式调用Destroy");
}

void CSkillContainer::Destroy() {
    if (m_release) {
        // SetApply comes before Stop, so that stopping doesn't undo the release's statements. The
        // release is then parked in m_spent, and ClearSkill below finds m_release empty.
        m_release->SetApply(false);
        m_release->Stop(kResultCancelled);
        m_spent.push_back(std::move(m_release));
    }
    m_usingSkillId = 0;
    ClearSkill();
    ClearFly();
    m_bonuses.clear();
}

CSkillInstance* CSkillContainer::FindSkill(uint32_t id) const {
    for (const auto& skill : m_skills) {
        if (skill && skill->id == id) return skill.get();
    }
    return nullptr;
}

CSkillInstance* CSkillContainer::GetColorSkill(int color) const {
    // Null for a color out of range as well as for an empty place. Serialize relies on this to end
    // its loop at kColorCount.
    return color >= 0 && color < kColorCount ? m_skills[kFirstColorPlace + color].get() : nullptr;
}

std::array<CSkillInstance*, CSkillContainer::kPlaceCount> CSkillContainer::GetAllSkills() const {
    std::array<CSkillInstance*, kPlaceCount> skills{};
    for (int place = 0; place < kPlaceCount; ++place) skills[place] = m_skills[place].get();
    return skills;
}

bool CSkillContainer::SetDefaultSkill(uint32_t id) {
    return PutSkill(kDefaultPlace, id, 1);
}

bool CSkillContainer::SetTalentSkill(uint32_t id) {
    return PutSkill(kTalentPlace, id, m_storedTalentLevel);
}

bool CSkillContainer::SetColorSkill(int color, uint32_t id) {
    if (color < 0 || color >= kColorCount) return false;
    PutSkill(kFirstColorPlace + color, id, 1);
    return true;
}

bool CSkillContainer::AddTalentSkill(uint32_t npcId) {
    return SetTalentSkill(GetTalentID(npcId));
}

bool CSkillContainer::PutSkill(int place, uint32_t id, uint8_t level) {
    // An occupied place keeps its skill, even when the id differs, and that counts as success.
    if (m_skills[place]) return true;
    if (const CGsSkill* system = SkillSystem_Shared()) m_skills[place] = system->CreateSkill(id, level);
    if (!m_skills[place]) return false;
    OnAddSkill(*m_skills[place]);
    return true;
}

void CSkillContainer::OnAddSkill(CSkillInstance& skill) {
    skill.owner = m_owner;
    // The list runs after the owner is set and before the event, so listeners find its statements
    // in force.
    RunList(&skill, &CSkillClass::addTmpAction, false);
    Broadcast(EVENT_SKILL_ADDED, m_owner, uint32_t{skill.id});
}

void CSkillContainer::ClearSkill() {
    EndReleaseAction(kResultCancelled);
    for (auto& place : m_skills) {
        CSkillInstance* skill = place.get();
        // A skill without an owner is already on its way out. Its reversed list may call
        // ClearSkill again, and the inner call must not move it to m_spent or report it a second
        // time.
        if (!skill || !skill->owner) continue;
        OnBeforeRemoveSkill(*skill);
        // Moved to m_spent rather than destroyed, because skill is still read below and may be in
        // use further up the stack.
        m_spent.push_back(std::move(place));
        OnAfterRemoveSkill(skill->id);
    }
}

void CSkillContainer::OnBeforeRemoveSkill(CSkillInstance& skill) {
    skill.owner = nullptr;
    RunList(&skill, &CSkillClass::addTmpAction, true);
}

void CSkillContainer::OnAfterRemoveSkill(uint32_t id) {
    Broadcast(EVENT_SKILL_REMOVED, m_owner, id);
}

void CSkillContainer::OnBeforeUpdateSkill(CSkillInstance* skill) {
    // Takes the list back at the level it was applied with, so this must come before the change.
    // If a list adds 10 for each level, going from 2 to 3 takes back 20 and then adds 30; after
    // the change it would take back 30.
    RunList(skill, &CSkillClass::addTmpAction, true);
}

void CSkillContainer::OnSkillUpdate(CSkillInstance* skill) {
    if (!skill) return;
    RunList(skill, &CSkillClass::addTmpAction, false);
    Broadcast(EVENT_SKILL_UPDATE, m_owner, skill);
}

void CSkillContainer::SetSkillLevel(CSkillInstance* skill, uint8_t level) {
    if (!skill) return;
    OnBeforeUpdateSkill(skill);
    skill->level = level;
    OnSkillUpdate(skill);
}

void CSkillContainer::addSkillLevel(CSkillInstance* skill, bool broadcast) {
    if (!skill) return;
    OnBeforeUpdateSkill(skill);
    skill->AddSkillLevel();
    OnSkillUpdate(skill);
    if (broadcast) Broadcast(EVENT_ADD_SKILL_LEVEL, m_owner, skill);
}

void CSkillContainer::addAllSkillMaxLevel() {
    const auto raise = [this](CSkillInstance* skill) {
        if (!skill) return;
        OnBeforeUpdateSkill(skill);
        // Clamped before the cast: a limit of 300 becomes 255, where the cast alone would give 44,
        // and the 0 from a missing row becomes 1.
        skill->level = static_cast<uint8_t>(std::clamp<int32_t>(GetMaxLevel(skill), 1, UINT8_MAX));
        OnSkillUpdate(skill);
    };
    for (int color = 0; color < kColorCount; ++color) raise(GetColorSkill(color));
    raise(GetTalentSkill());
}

int32_t CSkillContainer::GetMaxLevel(CSkillInstance* skill) const {
    const CSkillClass* row = skill ? skill->GetSkillClass() : nullptr;
    return row ? GameExpr()->GetExprInteger(row->maxLevel, MakeContent(skill)) : 0;
}

void CSkillContainer::ApplyBattleActions(bool reverse) {
    // The lists run only when the flag really changes. A first apply finds false, sets it and goes
    // on; a second finds true and returns; a reverse then finds true, clears it and goes on. So
    // repeated calls neither add twice nor take back twice.
    if (std::exchange(m_battleActionsApplied, !reverse) != reverse) return;
    for (CSkillInstance* skill : GetAllSkills()) RunList(skill, &CSkillClass::enterBattleTmpAction, reverse);
}

void CSkillContainer::RunList(CSkillInstance* skill, ExprList CSkillClass::*list, bool reverse) {
    const CSkillClass* row = skill ? skill->GetSkillClass() : nullptr;
    if (row) GameExpr()->ExecuteExprList(row->*list, MakeContent(skill), reverse);
}

SExprContent CSkillContainer::MakeContent(CSkillInstance* skill) const {
    SExprContent content(m_owner);
    content.skill = skill;
    return content;
}

// Bonuses and values.

uint32_t CSkillContainer::GetUltraKey(uint32_t id) const {
    // 0 is turned into the id of the default skill, since GetValue looks bonuses up by the skill's
    // own id. Without a default skill the key stays 0.
    return id == 0 && GetDefaultSkill() ? GetDefaultSkill()->id : id;
}

SReleaseUltra* CSkillContainer::FindSkillUltra(uint32_t id) {
    const auto found = m_bonuses.find(GetUltraKey(id));
    return found == m_bonuses.end() ? nullptr : &found->second;
}

SReleaseUltra& CSkillContainer::AddSkillUltra(uint32_t id) {
    // Creates a bonus when there is none, so a mere question should go to FindSkillUltra, which
    // returns null instead.
    return m_bonuses[GetUltraKey(id)];
}

void CSkillContainer::RemoveSkillUltra(uint32_t id) {
    m_bonuses.erase(GetUltraKey(id));
}

void CSkillContainer::OnSkillUltraUpdate(uint32_t id) {
    Broadcast(EVENT_SKILL_ULTRA_UPDATE, m_owner, id);
}

template <class Value>
Value CSkillContainer::GetValue(CSkillInstance* skill, Value (*getter)(const SReleaseParam&, const SReleaseUltra*,
                                                                       const SExprContent&)) const {
    // Value follows from the getter's type, and a missing skill or row gives its empty value, such
    // as 0 for a number. The getter receives a null bonus when the skill has none.
    const CSkillClass* row = skill ? skill->GetSkillClass() : nullptr;
    if (!row) return {};
    const auto bonus = m_bonuses.find(skill->id);
    return getter(row->param, bonus == m_bonuses.end() ? nullptr : &bonus->second, MakeContent(skill));
}

int32_t CSkillContainer::UseSkill_UseFury(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_UseFury);
}

int32_t CSkillContainer::UseSkill_MaxRange(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_MaxRange);
}

int32_t CSkillContainer::UseSkill_MaxTargetCount(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_MaxCount);
}

int32_t CSkillContainer::UseSkill_PreTime(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_PreTime);
}

int32_t CSkillContainer::UseSkill_LoadingTime(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_LoadingTime);
}

int32_t CSkillContainer::UseSkill_CDTime(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_CDTime);
}

int32_t CSkillContainer::UseSkill_DamagePhy(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_DamagePhy);
}

int32_t CSkillContainer::UseSkill_DamageMagic(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_DamageMagic);
}

float CSkillContainer::UseSkill_MissRate(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_MissRate);
}

float CSkillContainer::UseSkill_BreakMissRate(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_BreakMissRate);
}

SReleasePhases CSkillContainer::UseSkill_ReleaseMode(CSkillInstance* skill) const {
    return GetValue(skill, CReleaseAction::GetValue_ReleaseMode);
}

EBreakType CSkillContainer::UseSkill_BreakType(CSkillInstance* skill, CReleaseAction::ReleaseState phase) const {
    // Read straight from the row, so bonuses don't count here.
    const CSkillClass* row = skill ? skill->GetSkillClass() : nullptr;
    if (row && phase == CReleaseAction::kPreAct) return row->param.breakTypePre;
    if (row && phase == CReleaseAction::kLoading) return row->param.breakTypeLoading;
    return kBreakNone;
}

// Serial forms.

bool CSkillContainer::Serialize(qo_lib::QoPacket& packet) {
    // Levels are read into locals and set only after the error check, so a broken packet changes
    // no skill.
    std::array<uint8_t, kColorCount> levels{};
    int count = 0;
    // No count is sent, so both sides must hold the same run of color skills. The first empty
    // color ends the loop.
    for (; GetColorSkill(count); ++count) {
        levels[count] = GetColorSkill(count)->level;
        packet << levels[count];
    }
    uint8_t hasTalent = GetTalentSkill() ? 1 : 0;
    uint8_t talentLevel = hasTalent ? GetTalentSkill()->level : 1;
    uint8_t storedLevel = m_storedTalentLevel;
    packet << hasTalent;
    if (hasTalent) packet << talentLevel;
    packet << storedLevel;
    if (packet.IsError() || packet.IsWritting()) return !packet.IsError();

    // SetSkillLevel takes each skill's list back and runs it again, which a plain assignment would
    // miss. It ignores null, so a talent level for a talent that isn't here is dropped.
    for (int color = 0; color < count; ++color) SetSkillLevel(GetColorSkill(color), levels[color]);
    if (hasTalent) SetSkillLevel(GetTalentSkill(), talentLevel);
    m_storedTalentLevel = storedLevel;
    return true;
}

bool CSkillContainer::SkillSerializeDatabase(qo_lib::QoPacket& packet) {
    uint8_t version = kSaveVersion;
    packet << version;
    // An unknown version ends the reading here with all levels untouched, and the result depends
    // only on the packet's error state.
    if (version != kSaveWithoutTalent && version != kSaveVersion) return !packet.IsError();

    // Color 2 writes three levels, for 0 to 2. When reading, the packet replaces the 0.
    uint8_t highestColor = packet.IsWritting() ? static_cast<uint8_t>(m_owner->GetColor()) : 0;
    packet << highestColor;
    std::array<uint8_t, kColorCount> levels{};
    // The counter is an int, since a uint8_t could never pass a highestColor of 255.
    for (int color = 0; color <= highestColor; ++color) {
        uint8_t level = GetColorSkill(color) ? GetColorSkill(color)->level : 1;
        packet << level;
        // Levels beyond kColorCount are still read, to reach the talent level behind them, and
        // then dropped.
        if (color < kColorCount) levels[color] = level;
    }
    uint8_t talentLevel = GetTalentSkill() ? GetTalentSkill()->level : m_storedTalentLevel;
    if (version == kSaveVersion) packet << talentLevel;
    if (packet.IsError() || packet.IsWritting()) return !packet.IsError();

    for (int color = 0; color <= highestColor && color < kColorCount; ++color) {
        SetSkillLevel(GetColorSkill(color), levels[color]);
    }
    if (version == kSaveWithoutTalent) return true;
    // A save can be loaded before the talent skill exists. Its level is then stored, and
    // SetTalentSkill creates the skill with it.
    if (GetTalentSkill()) {
        SetSkillLevel(GetTalentSkill(), talentLevel);
    } else {
        m_storedTalentLevel = talentLevel;
    }
    return true;
}
