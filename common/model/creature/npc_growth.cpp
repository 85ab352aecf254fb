// How a hero grows: experience, colour, skills and talent, and how much power they give.

#include <algorithm>
#include <utility>

#include "common/battle/skill/skill_container.h"
#include "common/data/level_tables.h"
#include "common/data/npc_table.h"
#include "common/data/script_config.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"

bool CGameNpc::CanAddExp(int32_t amount) const {
    return CanAddExp(amount, master);
}

// The amount is ignored: true means that some experience fits, and AddExp cuts the rest. A hero
// below the user's level can always gain; at the same level it can until its bar is full. With 500
// needed, 499 still allows more and 500 doesn't.
bool CGameNpc::CanAddExp(int32_t /*amount*/, const CGameUser* user) const {
    if (!user || user->GetLevel() < data.level) return false;
    if (user->GetLevel() > data.level) return true;
    const SHeroUpLevelInfo* row = ResFindHeroUpLevelInfo(data.level);
    return row && data.exp < row->needExp;
}

// Adds up what each level needs, from the hero's own to the user's, less what it already has. At
// level 3 with 40 points, a user of level 4 and needs of 100 and 150, the room is 210. The sum is
// kept in 64 bits and limited at the end; a missing row ends it early.
int32_t CGameNpc::GetCanAddExp(const CGameUser* user) const {
    if (!user || user->GetLevel() < data.level) return 0;
    int64_t room = -int64_t{data.exp};
    for (uint32_t level = data.level; level <= user->GetLevel(); ++level) {
        const SHeroUpLevelInfo* row = ResFindHeroUpLevelInfo(level);
        if (!row) break;
        room += row->needExp;
    }
    return Saturate(room);
}

int CGameNpc::AddExp(int32_t amount, bool notify, bool flag) {
    return AddExp(amount, master, notify, flag);
}

int CGameNpc::AddExp(int32_t amount, const CGameUser* user, bool notify, bool flag) {
    const SHeroUpLevelInfo* row = ResFindHeroUpLevelInfo(data.level);
    // CanAddExp refuses a null user, so the loop below can use it unchecked.
    if (amount <= 0 || !row || !CanAddExp(amount, user)) return 0;

    const uint16_t oldLevel = data.level;
    int64_t exp = int64_t{data.exp} + amount;
    while (row && exp >= row->needExp) {
        // At the user's level the bar stays full and the surplus is lost. With the needs 100 and
        // 150 and a user of level 4, a hero of level 3 with 40 points that gets 300 keeps 240
        // after the first step, then ends at level 4 with 150.
        if (data.level >= user->GetLevel()) {
            exp = row->needExp;
            break;
        }
        exp -= row->needExp;
        // Without a row for the new level the loop ends and the remaining points are kept.
        row = ResFindHeroUpLevelInfo(++data.level);
    }
    data.exp = Saturate(exp);

    const uint16_t newLevel = data.level;
    // A gain without a new level is always announced, a gain with one only when both flags are
    // set. The amount sent is the one asked for, even if part of it was cut.
    if (newLevel == oldLevel || (notify && flag)) {
        Broadcast(EV_CreExpChanged, this, amount, notify);
    }
    if (newLevel == oldLevel) return 0;
    // Handlers already see the new level and experience, but the attributes are recomputed only
    // afterwards.
    OnLevelUp(notify, flag, oldLevel, newLevel, 0, 0);
    data.Recompute();
    return 1;
}

int CGameNpc::GetColor(int* extra) const {
    int color = 0;
    int step = 0;
    const bool answered =
        CallScript("CGameNpc::GetColor script error: %s", "GetNpcColor", "i:ii", data.colorLevel, &color, &step);
    // The step is written even when the script fails, so the caller's variable is never left
    // unset.
    if (extra) *extra = step;
    return answered ? color : 0;
}

bool CGameNpc::CheckSkills() {
    if (!m_info) return false;
    const int color = GetColor();

    // A configured colour above the highest one counts as the highest, so the talent can still be
    // reached.
    const bool talentIsDue =
        color >= std::min<int>(CGsCfg::talentOpenColor, kColorCount - 1) && !m_skills->GetTalentSkill();
    if (talentIsDue) {
        if (talent.type == 0) CSkillContainer::GetTalentTypeIdx(talent.type);
        m_skills->AddTalentSkill(GetNpcId());
    }
    // The cast keeps the subtraction signed: an empty list gives -1 and the loop doesn't run.
    // Colour 3 with two ids fills slots 0 and 1.
    const int last = std::min(color, static_cast<int>(m_info->colorSkillIds.size()) - 1);
    for (int slot = 0; slot <= last; ++slot) m_skills->SetColorSkill(slot, m_info->colorSkillIds[slot]);
    return talentIsDue;
}

void CGameNpc::RefAddTalentValue(bool force) {
    if (talent.type == 0) return;
    const CSkillInstance* skill = m_skills->GetTalentSkill();
    // A positive value is kept unless forced. Before forcing a new one the old must be taken back,
    // since TakeBackTalent subtracts whatever the talent holds then.
    if (skill && (talent.value <= 0 || force)) {
        talent.value = CSkillContainer::GetTalentAddCount(skill->level, talent.type, talent.value);
    }
    m_skills->TalentData(talent.type, talent.value, false);
    m_talentAdded = true;
}

// Also before the talent is read again, because the server may describe a hero that already exists here.
void CGameNpc::TakeBackTalent() {
    // Clearing the flag in the same step makes a second call harmless, so nothing is subtracted
    // twice.
    if (std::exchange(m_talentAdded, false)) m_skills->TalentData(talent.type, talent.value, true);
}

void CGameNpc::SetTalent(STalent changed) {
    TakeBackTalent();
    talent = changed;
    RefAddTalentValue(false);
    data.Recompute();
}

bool CGameNpc::HaveColorEquip() const {
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        const CItemInstance* item = m_equipment->GetEquip(slot);
        const CItemBaseClass* row = item ? item->itemClass : nullptr;
        if (row && row->defaultColor > 1) return true;
    }
    return false;
}

// The skipped id affects only the colour skills; the talent skill counts regardless. Colour skills
// of levels 3, 2 and 1 with a talent of 4 give 10, or 8 without the second. A failed script gives
// 0.
int32_t CGameNpc::GetHeroCombat(uint32_t skippedSkillId) const {
    int skillLevels = 0;
    for (int slot = 0; slot < kColorCount; ++slot) {
        const CSkillInstance* skill = m_skills->GetColorSkill(slot);
        if (skill && skill->id != skippedSkillId) skillLevels += skill->level;
    }
    if (const CSkillInstance* skill = m_skills->GetTalentSkill()) skillLevels += skill->level;

    qo_lib::QoLuaTable values;
    for (int attr = 0; attr < kAttrCount; ++attr) {
        values.emplace(GetAttrName(static_cast<EAttr>(attr)), data.attrs[attr].GetValue());
    }
    int combat = 0;
    const bool answered =
        CallScript("CGameNpc::GetHeroCombat script error: %s", "GetHeroCombat", "ti:i", &values, skillLevels, &combat);
    return answered ? combat : 0;
}
