/*
 * Shows a badge with a countdown beside it for as long as time is left. ShowUntil hands the end
 * time to Countdown, which reports the seconds left to DoubleTime. That sets the text and then
 * lays the shade behind it.
 */
#include "client/ui/hud/double_exp.h"

#include "client/ui/framework/countdown.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/widgets.h"

using namespace engine;

namespace {

constexpr float kTextRoom = 170;  // up to the icons, on the narrowest screen
constexpr float kShadeFade = 22;  // at each end

}  // namespace

CDoubleExpBadge::CDoubleExpBadge() : Node({36, 36}) {
    m_shade = &Put<Sprite>(At(Middle()), "shade_19.png");
    auto& badge = Put<Sprite>(At(Middle()).Scale(0.4f), "font_expx2_01.png");
    AddEffect(badge, kShiningFrame, "Animation3", At(badge.Middle()));
    m_text = &Put<Label>(At(Width() + 10, Middle().y).Anchor(kLeft), "", TextStyle(22).Outlined());
    SetVisible(false);
}

void CDoubleExpBadge::ShowUntil(uint32_t endTime) {
    Countdown(*this, endTime, [this](uint32_t secondsLeft) { DoubleTime(secondsLeft); });
}

void CDoubleExpBadge::DoubleTime(uint32_t secondsLeft) {
    // At zero the whole badge disappears, its effect and shade included.
    SetVisible(secondsLeft > 0);
    m_text->SetText(FormatDuration(LanStringFind("UI_DOUBLE_LIMIT_TIME"), secondsLeft));
    FitWidth(*m_text, kTextRoom);
    // The shade follows the fitted text, so this must come after FitWidth. A text 120 wide gets a
    // shade of 164.
    m_shade->SetPosition(m_text->Box().At(kMiddle));
    m_shade->StretchTo({m_text->Box().width + 2 * kShadeFade, 30});
}
