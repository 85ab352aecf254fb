#pragma once

#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill.h"
#include "common/data/res_table.h"

// Both tables reject an id that can't be sent. When two rows have the same id, the second one counts.

class CGameResTableSkill : public CGameResTable<CSkillClass> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, CSkillClass& row, bool reload) override;
    bool IsOptional(const std::string& column) const override;
};

class CGameResTableEffect : public CGameResTable<CEffectClass> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, CEffectClass& row, bool reload) override;
    bool IsOptional(const std::string& column) const override;
};
