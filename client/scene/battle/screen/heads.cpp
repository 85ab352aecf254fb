/*
 * Builds the bar of hero portraits, turns taps on them into casts, and points the guide at one of
 * them. Creation sorts the heroes, sets the bar's width and gives each portrait its own touch
 * listener. After that UpDataHeroHead is the regular entry: it refreshes the portraits and then
 * picks the guide's target. Taps and guide both ask m_takesTaps anew, so they go quiet together.
 */
#include "client/scene/battle/screen/heads.h"

#include <algorithm>

#include "client/scene/battle/screen/battle_head.h"
#include "client/scene/battle/screen/big_skill.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/framework/marks.h"

using namespace engine;

namespace {

constexpr float kBarHeight = 222;  // behind names, heads and bars
constexpr float kHeadScale = 1.2f;
constexpr float kStep = 135;    // from head to head
constexpr float kMargins = 90;  // of the bar, which is as wide as its heads need
constexpr float kLift = 15;     // of the heads, from the bar's middle

}  // namespace

CHeadBar::CHeadBar(std::function<bool()> takesTaps)
    : NineSlice("ui_23.png", {0, kBarHeight}), m_takesTaps(std::move(takesTaps)) {
}

void CHeadBar::CreateHero() {
    std::vector<CGameNpc*> heroes;
    ForEachFighter([&heroes](CGameNpc& npc, CDisplayNpc&) {
        // Fighters with a creatorId get no portrait, even on the player's own side.
        if (IsOwn(npc) && !npc.creatorId) heroes.push_back(&npc);
    });
    std::stable_sort(heroes.begin(), heroes.end(),
                     [](const CGameNpc* a, const CGameNpc* b) { return a->formationSlot < b->formationSlot; });
    CreateHero(heroes);
}

void CHeadBar::CreateHero(const std::vector<CGameNpc*>& heroes) {
    SetSize({kStep * static_cast<float>(heroes.size()) + kMargins, Height()});
    // Places run from right to left: three heroes make the bar 495 wide and stand at 382.5, 247.5
    // and 112.5.
    float x = Width() / 2 + kStep * static_cast<float>(heroes.size() - 1) / 2;
    for (const CGameNpc* hero : heroes) {
        CBattleHead* head =
            Add(create<CBattleHead>(*hero), At(x, Height() / 2 + kLift).Scale(kHeadScale).Tag(hero->formationSlot));
        x -= kStep;
        if (!head) continue;
        m_heads.push_back(head);
        TouchListener& listener = head->ListenToTouches();
        listener.swallows = true;
        listener.began = [this, head](Touch& touch) {
            // The hero is looked up at each tap instead of being captured, and a null result ends
            // the tap without a cast.
            CGameNpc* tapped = head->IsHit(touch.point) && m_takesTaps() ? head->FindHero() : nullptr;
            if (!tapped || tapped->IsDead() || !tapped->marks.mayUseBigSkill) return false;
            CastBigSkill(*tapped);
            return true;
        };
    }
}

void CHeadBar::UpDataHeroHead() {
    for (CBattleHead* head : m_heads) head->UpDataHp();
    ShowGuideTheWay();
}

// Points the guide at one portrait until it no longer glows.
void CHeadBar::ShowGuideTheWay() {
    const auto awaitsTap = [](const CBattleHead* head) { return head->AwaitsTap(); };
    if (!m_guidedTo || !m_guidedTo->AwaitsTap()) {
        const auto found = std::find_if(m_heads.begin(), m_heads.end(), awaitsTap);
        m_guidedTo = found == m_heads.end() ? nullptr : *found;
    }
    // Cleared on every update, so no old position stays while taps are refused. m_guidedTo
    // survives that, and the guide returns to the same portrait.
    g_guideEffectPos.reset();
    if (m_guidedTo && m_takesTaps()) g_guideEffectPos = m_guidedTo->ToWorld(m_guidedTo->Middle());
}
