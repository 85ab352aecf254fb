/*
 * Builds a column of buttons from a table and rolls it out and back. The buttons start transparent
 * and stacked at the bar's top, and one routine moves them both ways, with the layer's visibility
 * standing for open. From the start of a move until the bar's fill ends m_ready is false, and a
 * tap then neither turns the menu round nor opens a window.
 */
#include "client/ui/hud/pull_down.h"

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/shader_effect.h"
#include "engine/pictures/progress.h"

using namespace engine;

namespace {

constexpr Vec2 kOrigin{-40.5f, -65};  // from the screen's top right
constexpr Vec2 kButtonOffset{-2, -6};
constexpr float kGap = 20;
constexpr SPress kGrows{1.1f, kGap / 2};  // a wider margin would take taps from the button above
constexpr float kRollSeconds = 0.2f;
constexpr float kFadeSeconds = 0.1f;

}  // namespace

bool CGamePullDown::init() {
    if (!m_table.Load("pulldown.csv") || m_table.Rows().empty()) return false;
    const Vec2 origin = GetSize().At(kTopRight) + kOrigin;
    m_bar = &Put<Progress>(At(origin).Anchor(kTop), "ui_02.png", Progress::Fill::kFromTop);
    for (const SPullTable* row : m_table.Rows()) {
        // The tag carries the row's id, from which RefreshFuncState later asks whether the
        // function is open.
        Sprite& button = Put<Sprite>(At(origin + kButtonOffset).Tag(row->id), row->image);
        button.SetOpacity(0);
        button.CascadeOpacity(true);
        const auto tapped = [this, row] { Choose(static_cast<EFUNC_TYPE>(row->id)); };
        MakeButton(button, tapped, kGrows);
        m_buttons.push_back(&button);
    }
    SetVisible(false);

    ToggleOnTap(m_tab, [this](const Touch& touch) { return m_tab.IsHit(touch.point); });
    ToggleOnTap(*this,
                [this](const Touch&) { return m_ready && IsVisible() && Windows() && Windows()->HasOpenedAny(); });
    return true;
}

// The condition is asked at the start, to claim the touch, and again when the finger lifts, so a
// finger that has slid off the tab toggles nothing.
void CGamePullDown::ToggleOnTap(Node& node, std::function<bool(const Touch&)> takes) {
    TouchListener& listener = node.ListenToTouches();
    listener.swallows = true;
    listener.began = [this, takes](Touch& touch) {
        if (takes(touch)) ShowTab(true);
        return takes(touch);
    };
    listener.cancelled = [this](Touch&) { ShowTab(false); };
    listener.ended = [this, takes](Touch& touch) {
        ShowTab(false);
        if (takes(touch)) ClickPullDown();
    };
}

void CGamePullDown::ShowTab(bool pressed) {
    constexpr const char* kFrames[2][2] = {{"button_11.png", "button_11_s.png"}, {"button_12.png", "button_12_s.png"}};
    m_tab.SetFrame(kFrames[IsVisible()][pressed]);
}

void CGamePullDown::ClickPullDown() {
    if (!m_ready) return;
    m_ready = false;
    // Read before the layer is made visible, which it must be in both directions for the motion to
    // be seen.
    const bool opens = !IsVisible();
    SetVisible(true);

    const Vec2 home = m_bar->Position() + kButtonOffset;
    float top = home.y;
    for (Node* button : m_buttons) {
        // Places are centres, counted down from home: buttons 60 high would stand 30 and 110 below
        // it, 60 + 20 apart.
        const Vec2 place{home.x, top - button->Height() / 2};
        top -= button->Height() + kGap;
        button->Run(opens ? act::FadeIn(kFadeSeconds) : act::FadeOut(kFadeSeconds));
        button->Run(opens ? act::MoveTo(kRollSeconds, place) : act::MoveTo(kFadeSeconds, home));
    }
    // The bar takes 0.2 seconds, no less than any button's move, so hiding the layer here cuts
    // nothing short. ShowTab comes last because it picks the frame by visibility.
    const auto rest = [this, opens] {
        SetVisible(opens);
        m_ready = true;
        ShowTab(false);
    };
    m_bar->Run(act::Sequence({act::FillTo(kRollSeconds, opens ? Gauge::kFull : 0), act::Call(rest)}));
}

void CGamePullDown::Choose(EFUNC_TYPE id) {
    if (!m_ready || !Windows()) return;  // moving buttons overlap
    ClickPullDown();
    for (size_t i = 0; i < m_buttons.size(); ++i) {
        // The ids are counted up from kFuncHeroes, one for each button, and not read from the
        // rows: three buttons give kFuncHeroes to kFuncHeroes + 2.
        const auto other = static_cast<EFUNC_TYPE>(kFuncHeroes + i);
        if (other != id) Windows()->DropFunction(other);
    }
    Enter(id);
}

void CGamePullDown::RefreshFuncState() {
    for (Node* button : m_buttons) {
        button->SetMaterial(IsGateOpen(static_cast<EFUNC_TYPE>(button->Tag())) ? nullptr : GreyEffect());
    }
}

std::vector<EFUNC_TYPE> CGamePullDown::Entries() const {
    std::vector<EFUNC_TYPE> ids;
    for (const SPullTable* row : m_table.Rows()) ids.push_back(static_cast<EFUNC_TYPE>(row->id));
    return ids;
}

void CGamePullDown::refreshTipPoint(EFUNC_TYPE id, bool on) {
    if (Node* button = Child(id)) SetRedDot(*button, on);
}
