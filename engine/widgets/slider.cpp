/*
 * Turns a finger's position along a track into a percentage. The fill, a loading bar, holds the
 * only copy of that value, and the knob is placed from it. Touches reach Follow, which sets the
 * percentage and reports a change; a resize lays out the parts and places the knob again.
 */
#include "engine/widgets/slider.h"

#include <algorithm>

#include "engine/base/callback.h"
#include "engine/widgets/button.h"

namespace engine {

Slider::Slider(std::string_view trackFrame, std::string_view fillFrame, std::string_view knobFrame)
    : m_track(AddPart(create<ImageView>(trackFrame), -1)),
      m_fill(AddPart(create<LoadingBar>(fillFrame, 0.0f), -1)),
      m_knob(AddPart(create<ImageView>(knobFrame))) {
    SetSize(m_track->GetSize());
    SetTouchable(true);
}

void Slider::SetPercent(float percent) {
    m_fill->SetPercent(percent);
    // Reads the value back, because the gauge has limited it: 150 puts the knob at the right end.
    m_knob->SetPosition(GetSize().At({Percent() / Gauge::kFull, 0.5f}));
}

bool Slider::onTouchBegan(Touch& touch) {
    if (!Widget::onTouchBegan(touch)) return false;
    Follow(touch);
    return true;
}

void Slider::onTouchMoved(Touch& touch) {
    Widget::onTouchMoved(touch);
    Follow(touch);
}

void Slider::onResized() {
    Widget::onResized();
    // A fill that is lower than its track lies inside the track's rim on all sides.
    const float rims = std::max(0.0f, m_track->GetFrame().area.height - m_fill->GetFrame().area.height);
    // With a track frame 20 high and a fill frame 14 high, the rims take 6 in all. A slider of 200
    // by 20 then gets a fill of 194 by 14, inset by 3 on each side.
    m_track->Slice(GetSize());
    m_fill->Slice({std::max(0.0f, Width() - rims), std::max(0.0f, Height() - rims)});
    m_track->SetPosition(Middle());
    m_fill->SetPosition(Middle());
    SetPercent(Percent());
}

void Slider::onStateChanged() {
    Widget::onStateChanged();
    m_knob->SetColor(IsHighlighted() ? kPressedShade : kWhite);
}

Rect Slider::ownArea() const {
    const float height = std::max(Height(), m_knob->Height());
    // Adds half a knob at both ends: a width of 200 and a knob of 30 reach from -15 to 215.
    return {-m_knob->Width() / 2, (Height() - height) / 2, Width() + m_knob->Width(), height};
}

Ref<Widget> Slider::cloneSelf() const {
    const Ref<Slider> copy = create<Slider>();
    copy->m_track->SetFrame(m_track->GetFrame());
    copy->m_fill->SetFrame(m_fill->GetFrame());
    copy->m_knob->SetFrame(m_knob->GetFrame());
    copy->SetPercent(Percent());
    return copy;
}

void Slider::Follow(const Touch& touch) {
    if (!IsResponsive() || Width() <= 0) return;
    const float before = Percent();
    SetPercent(ToLocal(touch.point).x / Width() * Gauge::kFull);
    // Compares limited values, so dragging on beyond an end raises no further events.
    if (Percent() != before) CallCopy(m_changed, Percent());
}

}  // namespace engine
