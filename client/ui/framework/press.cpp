#include "client/ui/framework/press.h"

#include <cmath>
#include <memory>
#include <optional>

#include "client/ui/framework/ui_constants.h"
#include "engine/widgets/widget.h"

using namespace engine;

namespace {

// One finger on a button. The scale is noted when it comes down, since the owner may change it between presses.
class CPressedLook {
public:
    explicit CPressedLook(float factor) : m_factor(factor) {}

    bool IsDown() const { return m_restingScale.has_value(); }
    bool HasStrayed() const { return m_hasStrayed; }
    void Down(Node& node) {
        m_hasStrayed = false;
        m_restingScale = node.Scale();
        node.SetScale(node.Scale() * m_factor);
    }
    void Move(const Touch& touch) { m_hasStrayed |= ::HasStrayed(touch); }
    void Up(Node& node) {
        if (m_restingScale) node.SetScale(*m_restingScale);
        m_restingScale.reset();
    }

private:
    const float m_factor;
    std::optional<Vec2> m_restingScale;
    bool m_hasStrayed = false;
};

}  // namespace

void MakeButton(Node& node, std::function<void()> action, SPress press) {
    const auto look = std::make_shared<CPressedLook>(press.scale);
    auto* widget = dynamic_cast<Widget*>(&node);
    // The lift is judged at the resting scale, whether the press has shrunk or enlarged it.
    const auto lift = [&node, look, action = std::move(action), press](const Touch& touch) {
        look->Up(node);
        if (press.onlyTaps && look->HasStrayed()) return;
        if (node.IsHit(touch.point, press.margin) && node.IsShown() && action) action();
    };

    if (widget && press.margin == 0) {
        widget->OnTouch([look, lift](Widget& pressed, TouchPhase phase, const Touch& touch) {
            if (phase == TouchPhase::kBegan) look->Down(pressed);
            if (phase == TouchPhase::kMoved) look->Move(touch);
            if (phase == TouchPhase::kEnded) lift(touch);
            if (phase == TouchPhase::kCancelled) look->Up(pressed);
        });
        return;
    }

    if (widget) widget->SetTouchable(false);
    TouchListener& listener = node.ListenToTouches();
    listener.swallows = true;
    listener.began = [&node, widget, look, press](Touch& touch) {
        if (look->IsDown() || !node.IsShown() || (widget && !widget->IsEnabled())) return false;
        if (!node.IsHit(touch.point, press.margin)) return false;
        look->Down(node);
        return true;
    };
    listener.moved = [look](Touch& touch) { look->Move(touch); };
    listener.ended = lift;
    listener.cancelled = [&node, look](Touch&) { look->Up(node); };
}

// A cover takes the taps. So nothing that the owner does to the button in the meantime can end the pause or extend it.
void PauseTaps(Node& node) {
    constexpr int kCover = 1013;  // its tag and its z
    constexpr float kSeconds = 0.5f;
    if (auto* button = dynamic_cast<Widget*>(&node)) button->GiveUpTouch();
    node.RemoveChild(kCover);
    Node& cover = node.Put<Node>(At(0, 0).Z(kCover).Tag(kCover), node.GetSize());
    cover.SwallowTouches().began = [&cover](const Touch& touch) { return cover.IsShown() && cover.IsHit(touch.point); };
    cover.Run(act::Sequence({act::Wait(kSeconds), act::Remove()}));
}

bool HasStrayed(const Touch& touch) {
    constexpr float kReach = 50;
    return std::abs(touch.Way().x) > kReach || std::abs(touch.Way().y) > kReach;
}

bool IsTap(const Touch& touch) {
    return std::abs(touch.Way().x) + std::abs(touch.Way().y) <= MOVEDISTANCE;
}
