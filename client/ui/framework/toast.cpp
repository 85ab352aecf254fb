/*
 * Shows a short message that removes itself after a while. Each change of text or width goes
 * through Wrap, which fits the frame around the text. ShowToast takes the usual path: add the
 * layer, set text and time, then show.
 */
#include "client/ui/framework/toast.h"

#include <algorithm>

#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "engine/pictures/nine_slice.h"

using namespace engine;

CGameTipAutoDisappear::CGameTipAutoDisappear()
    : CGameBaseLayer(0),
      m_frame(Put<NineSlice>(At(Middle()), "ui_01.png", Size())),
      m_text(m_frame.Put<CGameRichLabel>(At(0, 0).Anchor(kMiddle))) {
    SetVisible(false);
}

void CGameTipAutoDisappear::setString(const std::string& text, float fontSize) {
    m_text.setFontSize(fontSize);
    m_text.setString(text);
    Wrap();
}

void CGameTipAutoDisappear::setDisplayWidth(float width) {
    m_displayWidth = width;
    Wrap();
}

void CGameTipAutoDisappear::setTextColor(Color color) {
    // A colour changes no size, so Wrap isn't needed.
    m_text.setColor(color);
}

const std::string& CGameTipAutoDisappear::getString() const {
    return m_text.getString();
}

void CGameTipAutoDisappear::Wrap() {
    constexpr float kMargin = 30;
    const float widest = Width() - 4 * kMargin;
    // Tries the wanted width first and narrows it only if the text comes out wider than the layer
    // allows: at a layer width of 1000 that is 880.
    m_text.setWidth(m_displayWidth);
    if (m_text.Width() > widest) m_text.setWidth(widest);
    m_frame.SetSize({m_text.Width() + kMargin, m_text.Height() + kMargin});
    // Shrinks a frame that is too high: one of 1140 on a layer of 600 gets the scale 0.5.
    m_frame.SetScale(std::min(1.f, (Height() - kMargin) / m_frame.Height()));  // it disappears too soon to be scrolled
    m_text.SetPosition(m_frame.Middle());
}

void CGameTipAutoDisappear::addListener() {
    // Takes touches only while the toast is shown.
    SwallowTouches(kAheadOfWindows).began = [this](Touch&) { return IsShown(); };
}

void CGameTipAutoDisappear::show() {
    // Without a text it stays hidden and no timer starts. ShowToast turns an empty text away
    // before it adds anything.
    if (getString().empty()) return;
    SetVisible(true);
    After(m_displayTime, [this] { Remove(); });
}

void ShowToast(Node* parent, const std::string& text) {
    constexpr int kToastZ = 21212;
    if (!parent || text.empty()) return;
    auto& toast = *parent->Add(create<CGameTipAutoDisappear>(), kToastZ);
    toast.setString(text, 20);
    // Must come before show, which starts the timer with this value.
    toast.setDisplayTime(1.5f);
    toast.show();
}

void ShowToast(const std::string& text) {
    ShowToast(Windows(), text);
}
