/*
 * Loads a page's layout and stops touches on it while it is shown. The hero is looked up by id at
 * each use, so no pointer can go stale.
 */
#include "client/ui/hero/detail/hero_page.h"

#include "common/model/creature/npc.h"

using namespace engine;

bool CHeroPage::LoadPage(const char* layout) {
    SetRoot(Add(LoadGameLayout(layout), At(0, 0).Anchor(kBottomLeft)));
    if (!Root()) return false;
    SetSize(Root()->GetSize());
    SetAnchor(kMiddle);
    SwallowTouches().began = [this](Touch& touch) { return IsShown() && IsHit(touch.point); };
    return true;
}

void CHeroPage::KeepHero(const CGameNpc& hero) {
    m_heroId = hero.GetObjId();
}

CGameNpc* CHeroPage::Hero() const {
    return FindNpc(m_heroId);
}
