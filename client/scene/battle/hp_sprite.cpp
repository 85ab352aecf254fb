/*
 * Draws a bar with two fillings: m_front for the present value and, behind it, m_trail for what
 * was just lost. SetPct moves both and, unless the bar is to stay hidden, restarts the clock
 * m_sinceChange. Tick advances that clock and starts the fade when it reaches kShownMs.
 */
#include "client/scene/battle/hp_sprite.h"

#include "engine/pictures/sheets.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr uint32_t kShownMs = 3000;
constexpr uint32_t kShownWhenEmptyMs = 400;
constexpr float kTrailSeconds = 0.3f;
constexpr float kFadeSeconds = 2;

const char* FrontFrame(bool foe) {
    return foe && PeekFrame("progress_12.png") ? "progress_12.png" : "progress_11.png";
}

}  // namespace

CHpSprite::CHpSprite(bool foe)
    : Sprite(PeekFrame("progress_09.png")),
      m_trail(Put<Progress>(At(Middle()).Z(1), "progress_10.png", Progress::Fill::kFromRight)),
      m_front(Put<Progress>(At(Middle()).Z(2), FrontFrame(foe), Progress::Fill::kFromRight)),
      m_sinceChange(kShownMs) {
    m_trail.SetPercent(m_percent);
    m_front.SetPercent(m_percent);
    CascadeOpacity(true);
    Hide();
}

void CHpSprite::SetPct(float percent, bool keepHidden) {
    percent = Gauge::Clamped(percent);
    if (qo_lib::IsZero(percent - m_percent)) return;
    if (!keepHidden) {
        StopActions();
        SetOpacity(255);
        // An emptied bar starts at 3000 - 400 = 2600, so it begins to fade after 400 milliseconds.
        m_sinceChange = percent > 0 ? 0 : kShownMs - kShownWhenEmptyMs;
    }
    m_front.SetPercent(percent);
    m_trail.StopActions();
    if (percent > m_percent) {
        m_trail.SetPercent(percent);
    } else {
        // After a loss the trail waits 0.3 seconds, then shrinks to the new value within another
        // 0.3.
        m_trail.Run(act::Sequence({act::Wait(kTrailSeconds), act::FillTo(kTrailSeconds, percent)}));
    }
    m_percent = percent;
}

void CHpSprite::Tick(uint32_t ms) {
    if (m_sinceChange >= kShownMs) return;
    m_sinceChange += ms;
    if (m_sinceChange >= kShownMs) Run(act::FadeOut(kFadeSeconds));
}

void CHpSprite::Hide() {
    StopActions();
    SetOpacity(0);
    m_sinceChange = kShownMs;
}
