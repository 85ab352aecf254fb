#pragma once

#include <functional>
#include <string_view>

#include "engine/widgets/loading_bar.h"

namespace engine {

// A knob that the player drags along a track to choose a percentage. It can be touched from the start.
//
// It takes the size of the track's frame. With any other size, track and fill are cut in nine. It can be hit wherever
// the knob can stand, and the knob jumps to the finger.
class Slider : public Widget {
public:
    explicit Slider(std::string_view trackFrame = {}, std::string_view fillFrame = {}, std::string_view knobFrame = {});

    float Percent() const { return m_fill->Percent(); }
    void SetPercent(float percent);  // limited to 0 to 100; raises no event
    void OnChange(std::function<void(float percent)> handler) { m_changed = std::move(handler); }

    bool onTouchBegan(Touch& touch) override;
    void onTouchMoved(Touch& touch) override;

protected:
    void onResized() override;
    void onStateChanged() override;
    Rect ownArea() const override;
    Ref<Widget> cloneSelf() const override;

private:
    void Follow(const Touch& touch);

    ImageView* const m_track;
    LoadingBar* const m_fill;
    ImageView* const m_knob;
    std::function<void(float)> m_changed;
};

}  // namespace engine
