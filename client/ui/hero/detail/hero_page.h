#pragma once

#include <cstdint>

#include "client/ui/framework/widgets.h"
#include "engine/pictures/sheets.h"

class CGameNpc;

// A page that slides out beside a hero's equipment. It has the size of its layout, is anchored in its middle, and
// doesn't let touches pass to what lies behind it. It stores the hero's object id, and doesn't change when the hero is
// gone.
class CHeroPage : public engine::Node, protected CWidgets {
public:
    virtual bool RefreshInfo(CGameNpc& hero) = 0;  // false when the page has nothing to show for this hero

protected:
    bool LoadPage(const char* layout);
    void KeepHero(const CGameNpc& hero);
    CGameNpc* Hero() const;

private:
    const engine::SheetHold m_pictures{"res/plist/hero_detail.plist"};
    const engine::SheetHold m_talents{"res/plist/magic.plist"};
    const engine::SheetHold m_skills{"res/plist/skill_icons.plist"};
    uint32_t m_heroId = 0;
};
