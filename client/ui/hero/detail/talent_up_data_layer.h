#pragma once

#include "client/ui/framework/base_layer.h"
#include "common/systems/hero/hero_system.h"

// Where the bonus of a talent is drawn anew for diamonds: another type, or another value of the same. It lies on the
// window of the hero, and stays open after a draw.
class CGameTalentUpDataLayer : public CGameBaseLayer {
public:
    static constexpr int kTag = 100;  // on that window

    bool init() override;
    bool OverLoad(const CGameNpc& hero);  // false for one without a talent

private:
    void Draw(ETalentRefresh mode);

    uint32_t m_npcId = 0;
};
