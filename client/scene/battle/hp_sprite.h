#pragma once

#include "engine/pictures/progress.h"
#include "engine/pictures/sprite.h"

// The bar of hit points over a figure. It shows itself with each change and fades away three seconds later; what was
// lost stays visible for a moment behind it.
class CHpSprite : public engine::Sprite {
public:
    explicit CHpSprite(bool foe);
    bool init() override { return static_cast<bool>(GetFrame()); }

    void SetPct(float percent, bool keepHidden);
    void Tick(uint32_t ms);
    void Hide();

private:
    engine::Progress& m_trail;
    engine::Progress& m_front;
    float m_percent = engine::Gauge::kFull;
    uint32_t m_sinceChange;
};
