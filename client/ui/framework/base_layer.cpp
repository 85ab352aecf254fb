/*
 * Gives all windows their common behaviour: holding picture sheets, loading a layout, taking
 * touches, the return button and closing. A window directly under a CWindowDispatcher is closed
 * through it, and one under another parent simply removes itself. onEnter and onExit report to the
 * dispatcher whether the window covers the user info, so these calls must stay in pairs.
 */
#include "client/ui/framework/base_layer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/core/fonts.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/window_dispatcher.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr int kReturnTag = 100;  // and its z

uint32_t g_made = 0;

// Null for a window that has no parent or whose parent is another kind of node, such as a dialog
// on a window.
CWindowDispatcher* DispatcherOf(const Node& window) {
    return dynamic_cast<CWindowDispatcher*>(window.Parent());
}

}  // namespace

CGameBaseLayer::CGameBaseLayer(uint8_t dimming) : ColorLayer({0, 0, 0, dimming}), number(++g_made) {
    LoadPlist({kCommonSheet});
}

void CGameBaseLayer::CloseUI() {
    if (CWindowDispatcher* dispatcher = DispatcherOf(*this)) {
        dispatcher->Close(*this);
    } else {
        Remove();
    }
}

void CGameBaseLayer::CloseSoon() {
    constexpr float kMoment = 0.1f;
    // Stands ahead of the windows' own listeners and swallows touches, so no button can be tapped
    // a second time during the delay.
    TouchListener& blocker = ListenToTouches(kAheadOfWindows);
    blocker.swallows = true;
    After(kMoment, [this, blocker = Ref<TouchListener>(&blocker)] {
        blocker->Remove();  // an override of CloseUI may decide to stay
        CloseUI();
    });
}

void CGameBaseLayer::CloseUnlessFilled() {
    // The delay lets the opener add its content after init. Testing at once would find the window
    // empty.
    After(0, [this] {
        if (ChildCount() == 0) CloseUI();
    });
}

void CGameBaseLayer::onEnter() {
    ColorLayer::onEnter();
    // A window can enter a scene more than once, but a second listener would handle each touch
    // twice.
    if (!std::exchange(m_listens, true)) addListener();
    // CoverUserInfo must have been called before this point. If it came later, onExit would
    // subtract a window that was never added.
    if (m_coversUserInfo && DispatcherOf(*this)) DispatcherOf(*this)->addUserInfoCount();
}

void CGameBaseLayer::onExit() {
    ColorLayer::onExit();
    if (m_coversUserInfo && DispatcherOf(*this)) DispatcherOf(*this)->subUserInfoCount();
}

// An invisible window lets touches pass. Otherwise the screen would seem dead.
void CGameBaseLayer::addListener() {
    SwallowTouches().began = [this](Touch&) { return IsShown(); };
}

void CGameBaseLayer::LoadPlist(std::initializer_list<const char*> sheets) {
    for (const char* sheet : sheets) m_sheets.emplace_back(sheet);
}

void CGameBaseLayer::addFontPlist(std::initializer_list<const char*> sheets) {
    for (const char* sheet : sheets) m_sheets.emplace_back(GetFontPath() + sheet);
}

bool CGameBaseLayer::LoadLayout(const std::string& file) {
    SetRoot(Add(LoadGameLayout(file), At(Middle()).Anchor(kMiddle)));
    return Root() != nullptr;
}

void CGameBaseLayer::StandBelowBars() {
    constexpr float kLower = 30;
    // Lowers the layout by up to 30 but not past the screen's bottom edge. On a height of 640, a
    // layout of 500 moves from 320 to 290, one of 600 stops at 300, and one of 700 stays at 320.
    if (Root()) Root()->SetY(std::max(Root()->Position().y - kLower, std::min(Root()->Height(), Height()) / 2));
}

void CGameBaseLayer::SetReturn(std::string_view frameName) {
    const Ref<Sprite> button = Sprite::FromFrame(frameName);
    if (!button) return;
    // Leaves 12 above the button: at a height of 640, a button 60 high has its centre at 598.
    SetReturn(Add(button, At(60, Height() - 12 - button->Height() / 2).Z(kReturnTag).Tag(kReturnTag)));
    CoverUserInfo();  // the button is in the place of the player's portrait
}

void CGameBaseLayer::SetReturn(Node* node) {
    if (!node) return;
    m_return = node;
    MakeButton(*node, [this] { CloseUI(); }, {1.2f});
}

void CGameBaseLayer::SetReturnPos(Vec2 position) {
    if (m_return) m_return->SetPosition(position);
}

void CGameBaseLayer::ReturnBreathingLight() {
    EveryFrame(&CGameBaseLayer::updateBreathingLight);
}

void CGameBaseLayer::updateBreathingLight(float seconds) {
    constexpr float kFaintest = 150;
    if (!m_return) return;
    m_breathingSeconds = std::min(m_breathingSeconds + seconds, 2.f);
    // Over two seconds the opacity goes from 255 down to 150 and back: 0 s gives 255, 1 s gives
    // 150, 2 s gives 255. Both ends are equal, so starting again at 0 causes no jump.
    m_return->SetOpacity(static_cast<uint8_t>(kFaintest + std::abs(m_breathingSeconds - 1) * (255 - kFaintest)));
    if (m_breathingSeconds >= 2) m_breathingSeconds = 0;
}
