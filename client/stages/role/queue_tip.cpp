/*
 * Sizes a panel to the text for the current place and centres text and dots on it, while a timer
 * changes nothing but the dots.
 */
#include "client/stages/role/queue_tip.h"

#include <algorithm>

#include "client/ui/kit/text_tools.h"
#include "common/data/language.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

constexpr int kMostDots = 3;
constexpr float kDotSeconds = 0.5f;
const TextStyle kStyle = TextStyle(26).Outlined();

}  // namespace

// Starts with the full row of dots, since m_dotsWidth is measured from it. For that, m_dots must
// stay declared before m_dotsWidth.
CQueueTip::CQueueTip()
    : NineSlice("ui_0001.png", {}),
      m_text(Put<Label>(At(0, 0).Anchor(kLeft), "", kStyle)),
      m_dots(Put<Label>(At(0, 0).Anchor(kLeft), GetPointNum(kMostDots), kStyle)),
      m_dotsWidth(m_dots.Width()) {
    Every(kDotSeconds, &CQueueTip::StepDots);
}

void CQueueTip::SetPlace(int32_t place) {
    constexpr float kNarrowest = 100;
    constexpr float kMargin = 50;
    constexpr float kHeight = 50;

    m_text.SetText(FormatText(LanStringFind("UI_WAIT"), place));
    // With a text of 180 and dots of 20, the panel is 250 wide and the text begins 100 left of the
    // middle.
    const float width = m_text.Width() + m_dotsWidth;
    SetSize({std::max(width, kNarrowest) + kMargin, kHeight});
    m_text.SetPosition(Middle() - Vec2{width / 2, 0});
    m_dots.SetPosition(m_text.Position() + Vec2{m_text.Width(), 0});
}

void CQueueTip::StepDots(float) {
    // After three dots, (3 + 1) % 4 asks for none, and the row grows again.
    if (IsVisible()) m_dots.SetText(GetPointNum((m_dots.GetText().size() + 1) % (kMostDots + 1)));
}
