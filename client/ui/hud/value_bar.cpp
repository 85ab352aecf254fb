/*
 * Draws a framed bar with a plus, an icon and a number, and turns touches on it into one action.
 * Both ways of showing a value go through SetTexts, which joins the two labels and fits them
 * between plus and icon. A touch is claimed by the bar's area, but Reaches decides whether it
 * presses the plus or runs the action.
 */
#include "client/ui/hud/value_bar.h"

#include <algorithm>

#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/text_tools.h"
#include "engine/pictures/nine_slice.h"

using namespace engine;

namespace {

constexpr float kHeight = 58;
constexpr float kLine = kHeight / 2 + 4;  // on which all its things stand
constexpr float kPlusRoom = 38;
constexpr float kIconRoom = 54;
constexpr Color kOverfull{120, 170, 255};

}  // namespace

CValueBar::CValueBar(float width, const char* icon) : Node({width, kHeight}) {
    Put<NineSlice>(At(Middle()), "decorate_152.png", GetSize());
    m_plus = &Put<Sprite>(At(-10, kLine).Anchor(kLeft), "button_24.png");
    Put<Sprite>(At(width - 32, kLine), icon);
    m_face = &Put<Node>(At(kPlusRoom, 0), Size{width - kPlusRoom, kHeight});

    // Halfway between the plus and the icon: 87 on a bar 190 wide, with 98 of room. The pulse
    // scales this node and the fit works on its child, so a pulse that ends at 1 does not undo the
    // fit.
    m_pulser = &Put<Node>(At((kPlusRoom + width - kIconRoom) / 2, kLine));
    m_number = &m_pulser->Put<Node>(At(0, 0).Anchor(kMiddle));
    const TextStyle style = TextStyle(24).Outlined();
    m_amount = &m_number->Put<Label>(At(0, 0).Anchor(kLeft), "", style);
    m_most = &m_number->Put<Label>(At(0, 0).Anchor(kLeft), "", style);
}

void CValueBar::ShowAmount(int amount, bool pulse) {
    SetTexts(numToThreeString(std::max(amount, 0)), "");
    if (!pulse) return;
    // A change may come during a pulse; stopping the old one keeps two from working on the scale
    // together.
    m_pulser->StopActions();
    m_pulser->Run(act::Sequence({act::ScaleTo(0.2f, 1.1f), act::ScaleTo(0.2f, 1)}));
}

void CValueBar::ShowShare(int amount, int most) {
    SetTexts(std::to_string(amount), "/" + std::to_string(most));
    // Exactly full stays white: 120 of 120 is white, 121 takes kOverfull.
    m_amount->SetColor(amount > most ? kOverfull : kWhite);
}

void CValueBar::SetTexts(std::string amount, std::string most) {
    m_amount->SetText(std::move(amount));
    m_most->SetText(std::move(most));
    // The second text starts where the first ends, so it is placed after both are set and before
    // the size is taken.
    m_most->SetX(m_amount->Width());
    m_number->SetSize({m_most->Box().Right(), 0});
    FitWidth(*m_number, Width() - kPlusRoom - kIconRoom);
}

bool CValueBar::Reaches(EReach reach, Vec2 point) const {
    return m_plus->IsHit(point) || (reach != kPlusOnly && IsHit(point, reach == kBarAndBeyond ? ADDWIDTH : 0));
}

void CValueBar::Release() {
    m_plus->SetFrame("button_24.png");
}

void CValueBar::OnTap(EReach reach, std::function<void()> action) {
    TouchListener& listener = ListenToTouches();
    listener.swallows = true;
    listener.began = [this, reach](Touch& touch) {
        // A touch may begin below the bar, but not beside it, where its neighbours are.
        const float below = reach == kBarAndBeyond ? ADDWIDTH : 0;
        const bool onBar = Rect{0, -below, Width(), Height() + below}.Contains(ToLocal(touch.point));
        // On a kPlusOnly bar a touch that begins on the number is still claimed here, but it does
        // not press the plus.
        if (!onBar && !m_plus->IsHit(touch.point)) return false;
        if (Reaches(reach, touch.point)) m_plus->SetFrame("button_24_s.png");
        return true;
    };
    listener.cancelled = [this](Touch&) { Release(); };
    listener.ended = [this, reach, action = std::move(action)](Touch& touch) {
        Release();
        if (Reaches(reach, touch.point)) action();
    };
}
