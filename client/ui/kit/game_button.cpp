/*
 * A button whose background and title can be given places that outlast a new layout. The setters
 * store a place, and needsLayout() lets the base class arrange the button first and then puts both
 * parts at their stored places, or at ones that follow the anchor.
 */
#include "client/ui/kit/game_button.h"

#include <algorithm>

using namespace engine;

void CGameButton::setTitleTTFForState(std::string title, std::string font, float fontSize, State state) {
    TextStyle style(fontSize);
    style.font = std::move(font);
    SetTitle(std::move(title), std::move(style), state);
}

void CGameButton::setSize(Size size) {
    Slice(size);
}

void CGameButton::setBackImagePosition(Vec2 position) {
    m_backgroundPosition = position;
    needsLayout();
}

void CGameButton::setTitlePosition(Vec2 position) {
    m_titlePosition = position;
    needsLayout();
}

void CGameButton::onEnter() {
    Button::onEnter();
    needsLayout();  // the anchor may have changed
}

void CGameButton::needsLayout() {
    Button::needsLayout();
    Background().SetPosition(m_backgroundPosition.value_or(DefaultPosition(Background())));
    Title().SetPosition(m_titlePosition.value_or(DefaultPosition(Title())));
}

Vec2 CGameButton::DefaultPosition(const Node& part) const {
    // In a button 100 wide with its anchor at the left edge, a part 60 wide wants to go 50 to the
    // left but has only 20 to spare, so it is placed at 30. A part larger than the button stays in
    // the middle.
    const Vec2 spare{std::max(Width() - part.Width(), 0.f) / 2, std::max(Height() - part.Height(), 0.f) / 2};
    const Vec2 wanted = GetSize().At(Anchor()) - Middle();
    return Middle() + Vec2{std::clamp(wanted.x, -spare.x, spare.x), std::clamp(wanted.y, -spare.y, spare.y)};
}
