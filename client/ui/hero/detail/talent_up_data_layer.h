#pragma once

#include "client/ui/framework/base_layer.h"
#include "common/systems/hero/hero_system.h"

// The window in which the bonus of a talent can be refined for diamonds: to another type, or another value of the same
// type. It lies on the hero's window, and stays open afterwards.
class CGameTalentUpDataLayer : public CGameBaseLayer {
public:
    static constexpr int kTag = 100;  // on that window

    bool init() override;
    bool OverLoad(const CGameNpc& hero);  // false for one without a talent

private:
    void Draw(ETalentRefresh mode);

    uint32_t m_npcId = 0;
};
