/*
 * Builds a framed tip from a skill's description and, below it, the values that apply to one hero.
 * Of gathers the texts and the constructor lays them out, deriving the height from them while the
 * width stays fixed.
 */
#include "client/ui/hero/detail/skill_info.h"

#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "engine/pictures/nine_slice.h"

using namespace engine;

namespace {

constexpr float kWidth = 330;
constexpr float kMargin = 14;
constexpr float kGap = 8;
constexpr Color kValueColor{255, 201, 73};

}  // namespace

Ref<CGameSkillInfo> CGameSkillInfo::Of(CGameNpc* hero, uint32_t skillId) {
    const CSkillClass* row = SkillSystem_Shared() ? SkillSystem_Shared()->GetSkillClass(skillId) : nullptr;
    if (!hero || !row) return nullptr;
    std::string values;
    // A skill the hero has not learned leaves the values empty, so the tip shows the description
    // alone.
    if (CSkillInstance* skill = hero->Skills().FindSkill(skillId)) {
        SExprContent context(hero);
        context.skill = skill;
        // A copy, since the placeholders are replaced in place and the table's row must stay as it
        // is.
        values = row->intro;
        Expr_ReplaceStr(values, context);
    }
    return engine::create<CGameSkillInfo>(row->desc, values);
}

CGameSkillInfo::CGameSkillInfo(const std::string& desc, const std::string& values) {
    const TextStyle style = TextStyle(20).Outlined().Wrapped(kWidth - 2 * kMargin);
    const Ref<CGameUiText> top = engine::create<CGameUiText>(desc, style);
    const Ref<CGameUiText> bottom = values.empty() ? nullptr : engine::create<CGameUiText>(values, style);
    const float valuesHeight = bottom ? bottom->Height() + kGap : 0;
    // A description 60 high with values 40 high gives 60 + (40 + 8) + 2 * 14 = 136.
    SetSize({kWidth, top->Height() + valuesHeight + 2 * kMargin});

    Put<NineSlice>(At(Middle()), "ui_01.png", GetSize());
    Put<NineSlice>(At(Middle()), "rim_09.png", GetSize());
    Add(top, At(kMargin, Height() - kMargin).Anchor(kTopLeft));
    if (Add(bottom, At(kMargin, kMargin).Anchor(kBottomLeft))) bottom->SetColor(kValueColor);
}
