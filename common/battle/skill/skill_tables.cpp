/*
 * Turns the lines of the skill and effect tables into rows. Both loaders go through ReadRow, which
 * resets the row, fills the listed members, lets the row's param read the same line and then
 * checks the id. The effect loader afterwards sets the release mode and adds the trigger lists.
 * Separate name lists decide which columns a table may not lack.
 */
#include "common/battle/skill/skill_tables.h"

#include <algorithm>

namespace {

// 65534 is still accepted and 65535 is not. CreateSkill and CreateEffect rely on this limit when
// they cut an id to 16 bits.
constexpr uint32_t kHighestId = 65534;

// Holds just the members of the row itself. Those of its param are read by LoadFromLine in
// ReadRow, so a new release value doesn't belong here.
const Column<CSkillClass> kSkillColumns[] = {
    {"ID", &CSkillClass::id},
    {"MaxLevel", &CSkillClass::maxLevel},
    {"IsPassive", &CSkillClass::isPassive},
    {"IsBig", &CSkillClass::isBig},
    {"AddTmpAction", &CSkillClass::addTmpAction},
    {"EnterBattleTmpAction", &CSkillClass::enterBattleTmpAction},
    {"Name", &CSkillClass::name},
    {"Desc", &CSkillClass::desc},
    {"intro", &CSkillClass::intro},
    {"Icon", &CSkillClass::icon},
    {"UseIcon", &CSkillClass::useIcon},
};

// The trigger lists are missing here on purpose of LoadLine, which reads them only for rows whose
// triggerTotal isn't 0.
const Column<CEffectClass> kEffectColumns[] = {
    {"ID", &CEffectClass::id},
    {"Name", &CEffectClass::name},
    {"m_Type", &CEffectClass::type},
    {"m_Level", &CEffectClass::level},
    {"m_pAddCondition", &CEffectClass::addConditions},
    {"m_bOverlayOnSameLevel", &CEffectClass::overlays},
    {"m_pEffectAddAction", &CEffectClass::addAction},
    {"m_pEffectEndAction", &CEffectClass::endAction},
    {"m_bDieDisappear", &CEffectClass::endsOnDeath},
    {"m_bMoveDisappear", &CEffectClass::endsOnMove},
    {"m_bBeAttackDisappear", &CEffectClass::endsOnBeAttacked},
    {"m_bAttackDisappear", &CEffectClass::endsOnAttack},
    {"m_bBattleEndDisapper", &CEffectClass::endsWithBattle},
    {"m_Trigger_Total", &CEffectClass::triggerTotal},
    {"m_bTrigger_CountMiss", &CEffectClass::triggerCountsMiss},
    {"m_graph_Eff", &CEffectClass::graphEffect},
    {"m_graph_EffLink", &CEffectClass::graphEffectLink},
};

// Pairs each trigger with its two columns: the first fills selfTriggers, the second
// targetTriggers, both at the trigger's index. The strings are looked up in the line as they
// stand, so their spelling has to follow the table.
const struct {
    ETrigger trigger;
    const char* self;
    const char* target;
} kTriggerColumns[] = {
    {kTriggerDie, "m_pTrigger_SelfDie", "m_pTrigger_TargetDie"},
    {kTriggerBeMiss, "m_pTrigger_SelfBeMiss", "m_pTrigger_TargetBeMiss"},
    {kTriggerAttack, "m_pTrigger_SelfAttack", "m_pTrigger_TargetAttack"},
    {kTriggerBeAttack, "m_pTrigger_SelfBeAttack", "m_pTrigger_TargetBeAttack"},
    {kTriggerMiss, "m_pTrigger_SelfMiss", "m_pTrigger_TargetMiss"},
    {kTriggerCritical, "m_pTrigger_SelfCritical", "m_pTrigger_TargetCritical"},
    {kTriggerBeCritical, "m_pTrigger_SelfBeCirtical", "m_pTrigger_TargetBeCirtical"},
};

// A column that isn't named here counts as optional. The list goes beyond kSkillColumns:
// "MaxRange", for example, is required although that array doesn't read it.
constexpr const char* kNeededBySkills[] = {
    "ID",           "Name",     "Desc",   "intro",     "Icon",        "MaxLevel",    "IsPassive",        "IsBig",
    "TargetType",   "MaxRange", "CDTime", "UseFury",   "ReleaseType", "PreTime",     "TargetSubType",    "Benefit",
    "LaunchTarget", "PoseTime", "bDir",   "DamagePhy", "DamageMagic", "LoadingTime", "ReleaseCondition", "TargetCount",
};
constexpr const char* kNeededByEffects[] = {"ID",
                                            "Name",
                                            "m_Type",
                                            "m_Level",
                                            "Special",
                                            "LoadingTime",
                                            "LoadingPeriod",
                                            "BeforeLoadingTmpSelf",
                                            "m_bDieDisappear",
                                            "m_bBattleEndDisapper"};

template <class Columns>
bool IsOneOf(const Columns& columns, const std::string& name) {
    // Since the name is a std::string, this compares text and not pointers. The match is exact,
    // including upper and lower case.
    return std::find(std::begin(columns), std::end(columns), name) != std::end(columns);
}

template <class Row, class Columns>
ERowResult ReadRow(const qo_lib::QoCsvLine& line, const Columns& columns, Row& row) {
    // Without the reset, a member whose cell isn't read could keep a value from an earlier use of
    // the row.
    row = {};
    ReadColumns(line, columns, row);
    row.param.LoadFromLine(line);
    // The check has to follow both reads, as the id is empty until then.
    return row.param.id > kHighestId ? RejectRow("its ID is above %u", kHighestId) : kRowAccepted;
}

}  // namespace

// Both tables have many more columns than most rows need.
bool CGameResTableSkill::IsOptional(const std::string& column) const {
    return !IsOneOf(kNeededBySkills, column);
}

bool CGameResTableEffect::IsOptional(const std::string& column) const {
    return !IsOneOf(kNeededByEffects, column);
}

ERowResult CGameResTableSkill::LoadLine(const qo_lib::QoCsvLine& line, CSkillClass& row, bool /*reload*/) {
    return ReadRow(line, kSkillColumns, row);
}

ERowResult CGameResTableEffect::LoadLine(const qo_lib::QoCsvLine& line, CEffectClass& row, bool /*reload*/) {
    const ERowResult result = ReadRow(line, kEffectColumns, row);
    // Set after ReadRow, so that nothing read from the line can replace it. Both fields get the
    // same mode, which makes effects behave alike in and outside PvP.
    row.param.releaseType = row.param.releaseTypePvP = kModeLoading;
    // A row without triggers is finished here, and its trigger columns are never looked at. A
    // rejected row may run on through the loop, but its result is returned unchanged.
    if (row.triggerTotal == 0) return result;
    for (const auto& columns : kTriggerColumns) {
        ReadCell(line[columns.self], row.selfTriggers[columns.trigger]);
        ReadCell(line[columns.target], row.targetTriggers[columns.trigger]);
    }
    return result;
}
