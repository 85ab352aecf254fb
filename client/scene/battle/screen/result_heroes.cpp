/*
 * Lines up the heroes' portraits and plays their gain in experience as a chain of bar fillings.
 * CreateResultHeroes places each portrait and adds bar, rising text and tip as the gain asks for
 * them. AddBar starts the bar at the hero's present share and hands the total to LevelUpAciton,
 * which calls itself again for each level reached.
 */
#include "client/scene/battle/screen/result_heroes.h"

#include "client/ui/framework/held_tip.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/item_tip.h"
#include "common/data/language.h"
#include "common/data/level_tables.h"
#include "common/model/creature/npc.h"
#include "engine/figures/armature.h"
#include "engine/pictures/progress.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr float kStep = 130;
constexpr float kFillSeconds = 0.5f;

int GetNeed(int level) {
    // A level without a row needs 0, which GetShare shows as a full bar and LevelUpAciton takes as
    // the end.
    const SHeroUpLevelInfo* row = ResFindHeroUpLevelInfo(level);
    return row ? row->needExp : 0;
}

float GetShare(int exp, int need) {
    return need > 0 ? 100.0f * static_cast<float>(exp) / static_cast<float>(need) : 100;
}

// Fills the bar up to the next level, shows the new level, and continues with the rest.
void LevelUpAciton(CStarLvHead& head, Progress& bar, int level, int cap, int exp) {
    // Here exp counts from the start of the level. With needs of 100 and 120, a hero with 30 who
    // gains 150 arrives with 180: the bar fills, the level rises, and the remaining 80 fill it to
    // two thirds.
    const int need = GetNeed(level);
    if (exp <= 0 || need <= 0) return;
    if (exp < need || level >= cap) return bar.Run(act::FillTo(kFillSeconds, GetShare(exp, need)));
    bar.Run(act::Sequence({act::FillTo(kFillSeconds, 100), act::Call([&head, &bar, level, cap, left = exp - need] {
                               LvUpAction(&head);
                               head.setLevel(level + 1);
                               bar.SetPercent(0);
                               LevelUpAciton(head, bar, level + 1, cap, left);
                           })}));
}

void TellGain(CStarLvHead& head, int exp) {
    auto& text = head.Put<Label>(At(head.Width() / 2, 0).Z(100), FormatText(LanStringFind("REWARD_EXP"), exp),
                                 TextStyle(22, {0, 255, 0}).Outlined());
    text.Run(act::Sequence({act::MoveTo(0.5f, {head.Width() / 2, head.Height()}), act::Wait(1.5f), act::Remove()}));
}

void AddBar(CStarLvHead& head, const CGameNpc& hero, int exp, int cap) {
    auto& frame = head.Put<Sprite>(At(head.Width() / 2, -20).Z(998), "rim_03.png");
    auto& bar = frame.Put<Progress>(At(frame.Middle()), "progress_04.png");
    bar.SetPercent(GetShare(hero.data.exp, GetNeed(hero.GetLevel())));
    // The gain is added to the hero's own experience, so hero.data must still be as it was before
    // the fight's reward, or the gain would count twice.
    LevelUpAciton(head, bar, hero.GetLevel(), cap, exp + hero.data.exp);
}

}  // namespace

Ref<Node> CreateResultHeroes(const std::vector<SBattleMode::SHeroGain>& gains, int levelCap) {
    const Ref<Node> row = create<Node>();
    float x = -kStep * static_cast<float>(gains.size() - 1) / 2;
    for (const SBattleMode::SHeroGain& gain : gains) {
        if (!gain.hero) continue;
        CStarLvHead* head = row->Add(CStarLvHead::CreateHead(*gain.hero, false), At(x, 0));
        x += kStep;
        // A negative gain means no bar; with zero the bar still shows where the hero stands.
        if (gain.exp >= 0) AddBar(*head, *gain.hero, gain.exp, levelCap);
        if (gain.isTold) TellGain(*head, gain.exp);
        // Only the id is captured, so the tip does not depend on the hero object later.
        ShowTipOnHold(*head, [npcId = gain.hero->GetNpcId()]() -> Ref<Node> {
            const auto tip = create<CGameItemTip>();
            return tip->LoadUI(npcId, true, false) ? Ref<Node>(tip) : nullptr;
        });
    }
    return row;
}
