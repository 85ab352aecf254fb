/*
 * Builds the popup that compares a hero before and after a rise in colour level or in stars. For
 * an advance, the hero's own data is put at each level in turn and read; for an evolution, the
 * script gives the growth at both star counts. Both factories return null unless the new level is
 * higher and the popup could be filled completely, so callers must test the result. While the
 * popup is on stage, its panel counts as open.
 */
#include "client/ui/hero/detail/lv_up_layer.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/ui/hero/detail/growth_values.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/battle/skill/skill_container.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum AdvanceTag {
    kClose = 100,
    kOldHead = 2, kNewHead = 3,
    kOldLife = 7, kNewLife = 8, kOldCombat = 9, kNewCombat = 10,
    kOldAttack = 26, kNewAttack = 27, kOldMagic = 29, kNewMagic = 31,
    kSkillName = 30, kSkillIcon = 4, kSkillScroll = 35, kSkillDesc = 15,
};
enum EvolutionTag {
    kPanel = 1, kFirstRow = 2,
    kGrowthName = 7, kOldValue = 2, kOldGrade = 3, kNewValue = 5, kNewGrade = 6,
};
// clang-format on

constexpr uint16_t kOpenPanel = 6;  // as the guide's steps name it

struct SValues {
    int life = 0;
    int attack = 0;
    int magic = 0;
    int combat = 0;
    Ref<Node> head;
};

// With the step within the hero's quality, which the frame doesn't show.
Ref<Node> MakeHead(const CGameNpc& hero) {
    const Ref<CStarLvHead> head = CStarLvHead::CreateHead(hero, false);
    constexpr Color kStepColor{255, 226, 110};
    int step = 0;
    hero.GetColor(&step);
    // A step of 0 gets no badge, and a head that couldn't be made is passed on as null.
    if (!head || step == 0) return head;
    const Placement corner = At(head->Width() - 8, head->Height() - 4).Anchor(kTopRight).Z(CStarLvHead::kBadgeTag);
    head->Put<CGameUiText>(corner, FormatText("+%d", step), TextStyle(28, kStepColor).Outlined(kBlack, 2));
    return head;
}

// The hero's values at that colour level. This is the player's own hero, so it must end up unchanged.
SValues ValuesAt(CGameNpc& hero, int colorLevel, uint32_t skippedSkillId) {
    SCreData& data = hero.data;
    // The attributes derive from the level, so each change of it needs its own Recompute. Whatever
    // depends on the tried level, the head included, must be read between the two; leaving early
    // would leave the hero at the wrong level.
    const uint8_t present = std::exchange(data.colorLevel, static_cast<uint8_t>(colorLevel));
    data.Recompute();
    const SValues values{data[kAttrMaxHp].GetBase(), data[kAttrPhyA].GetBase(), data[kAttrMagicA].GetBase(),
                         hero.GetHeroCombat(skippedSkillId), MakeHead(hero)};
    data.colorLevel = present;
    data.Recompute();
    return values;
}

}  // namespace

Ref<CGameLvUpLayer> CGameLvUpLayer::OfAdvance(CGameNpc& hero, int oldColor, int newColor, uint32_t newSkillId) {
    const Ref<CGameLvUpLayer> popup = create<CGameLvUpLayer>();
    const bool made = oldColor < newColor && popup->CreateAdvanced(hero, oldColor, newColor, newSkillId);
    return made ? popup : nullptr;
}

Ref<CGameLvUpLayer> CGameLvUpLayer::OfEvolution(const CGameNpc& hero, int oldStars, int newStars) {
    const Ref<CGameLvUpLayer> popup = create<CGameLvUpLayer>();
    return oldStars < newStars && popup->CreateEvolution(hero, oldStars, newStars) ? popup : nullptr;
}

bool CGameLvUpLayer::init() {
    LoadPlist({"res/plist/hero_detail.plist", "res/plist/skill_icons.plist"});
    return true;
}

void CGameLvUpLayer::onEnter() {
    CGameBaseLayer::onEnter();
    App()->Panels().OpenPanel(kOpenPanel);
}

void CGameLvUpLayer::onExit() {
    // The application may already be gone when the scene is torn down, so it is tested here but
    // not in onEnter.
    if (App()) App()->Panels().ClosePanel(kOpenPanel);
    CGameBaseLayer::onExit();
}

bool CGameLvUpLayer::CreateAdvanced(CGameNpc& hero, int oldColor, int newColor, uint32_t newSkillId) {
    // A newSkillId of 0 means that the advance brings no skill, and picks the layout without a
    // place for one.
    if (!LoadLayout(newSkillId ? "res/advancedLvUp.ExportJson" : "res/advancedLvUp_2.ExportJson")) return false;
    if (newSkillId && !ShowSkill(hero, newSkillId)) return false;

    // The hero has the new skill already, so it is left out of the old combat value. The new value
    // leaves nothing out, and the difference between the two includes what the skill adds.
    const SValues before = ValuesAt(hero, oldColor, newSkillId);
    const SValues after = ValuesAt(hero, newColor, 0);
    Get(kOldHead).Add(before.head, At(Get(kOldHead).Middle()));
    Get(kNewHead).Add(after.head, At(Get(kNewHead).Middle()));
    const std::pair<int, int> numbers[] = {
        {kOldLife, before.life},    {kNewLife, after.life},      {kOldCombat, before.combat},
        {kNewCombat, after.combat}, {kOldAttack, before.attack}, {kNewAttack, after.attack},
        {kOldMagic, before.magic},  {kNewMagic, after.magic},
    };
    for (const auto& [text, number] : numbers) SetText(text, FormatText("%'d", number));
    SetReturn(&Get(kClose));
    return HasAllWidgets();
}

bool CGameLvUpLayer::ShowSkill(CGameNpc& hero, uint32_t skillId) {
    CSkillInstance* skill = hero.Skills().FindSkill(skillId);
    // Without the skill the whole popup fails, as its layout has a place that would stay empty.
    if (!skill) return false;
    const CSkillClass& row = *skill->GetSkillClass();
    SetText(kSkillName, row.name);
    Get<ImageView>(kSkillIcon).SetFrame(row.icon);

    SExprContent context(GetUser());
    context.target = &hero;
    context.skill = skill;
    // Works on a copy, because the expressions are replaced in the string itself and the row
    // belongs to the skill's class.
    std::string desc = row.desc;
    Expr_ReplaceStr(desc, context);
    SetText(kSkillDesc, desc);
    auto& scroll = Get<ScrollView>(kSkillScroll);
    // The description must be set by now, as its height becomes the height of the scrolled
    // content. The next line then moves it to the top.
    scroll.SetContentSize({scroll.Width(), Get(kSkillDesc).Height()});
    Get(kSkillDesc).SetY(scroll.ContentSize().height);
    return true;
}

bool CGameLvUpLayer::CreateEvolution(const CGameNpc& hero, int oldStars, int newStars) {
    constexpr char kErrorText[] = "CGameLvUpLayer::GetHeroGrowth script error: %s";
    const int npcId = static_cast<int>(hero.GetNpcId());
    HeroGrowth before;
    HeroGrowth after;
    // Both calls must succeed before anything is built, so half a comparison is never shown.
    if (!GetHeroGrowth(npcId, oldStars, before, kErrorText) || !GetHeroGrowth(npcId, newStars, after, kErrorText)) {
        return false;
    }
    // Never shown itself: it is cloned for each attribute and gives the height by which the rows
    // are spaced.
    const Ref<Widget> sample = LoadGameLayout("res/evolution_1.ExportJson");
    if (!sample || !LoadLayout("res/evolution_2.ExportJson")) return false;

    constexpr float kStarGap = 2;
    Node& panel = Get(kPanel);
    const Vec2 top = Get({kPanel, kFirstRow}).Position();
    Node& arrow = Get("stars");
    arrow.Add(CreateStartNode(oldStars, kStarGap), At(-20, arrow.Height() / 2).Anchor(kRight));
    arrow.Add(CreateStartNode(newStars, kStarGap), At(arrow.Width() + 20, arrow.Height() / 2).Anchor(kLeft));

    constexpr float kGap = 20;
    // The first row lies 50 below the layout's mark, and each further one a row's height plus 20
    // lower. With the mark at 400 and rows 40 high, they start at 350, 290 and 230.
    float y = top.y - 50;
    // Intellect (3) comes before agility (2). The same index picks the name and both values, so
    // they stay together: 3 takes the text evolution_label_7_4 and the numbers at [3].
    for (const size_t i : {0, 1, 3, 2, 4}) {  // the order of the hero's page
        const Ref<Widget> row = sample->Clone();
        panel.Add(row, At(top.x, y));
        y -= sample->Height() + kGap;
        CWidgets widgets(row.Get());
        widgets.SetText(kGrowthName, LanStringFind(FormatText("evolution_label_7_%d", i + 1).c_str()));
        widgets.SetText(kOldValue, FormatText("%.1f", before[i].value));
        widgets.SetText(kNewValue, FormatText("%.1f", after[i].value));
        widgets.Get<ImageView>(kOldGrade).SetFrame(GetGrowthLevel(before[i].grade));
        widgets.Get<ImageView>(kNewGrade).SetFrame(GetGrowthLevel(after[i].grade));
    }
    SetReturn(&Get(kClose));
    return HasAllWidgets();
}
