/*
 * Puts an unseen holder into a node, which creates a tip when a finger comes down and lays it on
 * the running scene. The touch callbacks follow that one finger, while update checks in between
 * whether the tip may stay. Every way to an end goes through Hide. PlaceTip needs the finished
 * tip, as it measures, shrinks and then moves it.
 */
#include "client/ui/framework/held_tip.h"

#include <algorithm>
#include <utility>

#include "engine/host/screen.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/tree/scene.h"

using namespace engine;

namespace {

constexpr int kHolderTag = 1011;  // and its z: it hears a touch before the node's own buttons do
constexpr int kTipZ = 10000;      // on the scene
constexpr float kGap = 6;         // to the node, and to the screen's edge
constexpr float kLongestTapSeconds = 0.5f;

// With what it shows outside its own size.
Rect WholeBox(const Node& tip) {
    // In the space of the tip's parent, like the child boxes that are added. Only direct children
    // count, and hidden ones don't.
    Rect box = tip.Box();
    for (const Ref<Node>& child : tip.Children()) {
        if (child->IsVisible()) box = box.Union(tip.ToParentSpace().Apply(child->Box()));
    }
    return box;
}

// The bottom left for a tip of this size. Below the node comes last, since the hand is there.
Vec2 CornerBy(const Rect& node, Size tip, const Rect& room) {
    const Vec2 centred = node.At(kMiddle) - tip.Middle();
    // Tried in this order: above, left, right. The node's box already includes the gap, so the tip
    // may touch it.
    if (node.Top() + tip.height <= room.Top()) return {centred.x, node.Top()};
    if (node.x - tip.width >= room.x) return {node.x - tip.width, centred.y};
    if (node.Right() + tip.width <= room.Right()) return {node.Right(), centred.y};
    return {centred.x, node.y - tip.height};
}

void PlaceTip(Node& tip, const Node& node, ETipPlace place) {
    const Rect room = Rect::Of(ScreenSize()).Grown(-kGap);
    const Size wanted = WholeBox(tip).GetSize();
    // Only ever shrinks: a tip 1185 wide in a room of 948 gets 0.8 of its scale.
    tip.SetScale(tip.Scale() * std::min({1.f, room.width / wanted.width, room.height / wanted.height}));

    // Measured again, because the new scale has changed the box.
    const Rect box = WholeBox(tip);
    const Rect around = node.ToWorldSpace().Apply(Rect::Of(node.GetSize())).Grown(kGap);
    Vec2 corner = place == ETipPlace::kAsMade ? box.At(kBottomLeft) : CornerBy(around, box.GetSize(), room);
    // The left and lower edges win if the box should still be larger than the room.
    corner.x = std::max(room.x, std::min(corner.x, room.Right() - box.width));
    corner.y = std::max(room.y, std::min(corner.y, room.Top() - box.height));
    // Moved by a difference, since the tip's position needn't be the corner of its whole box.
    tip.SetPosition(tip.Position() + corner - box.At(kBottomLeft));
}

bool IsInDraggedList(const Node* node) {
    // Goes all the way up, because a list may itself lie in another list that is being dragged.
    for (; node; node = node->Parent()) {
        if (const auto* list = dynamic_cast<const ScrollView*>(node); list && list->IsDragging()) return true;
    }
    return false;
}

// An unseen child of the node that has a tip. It follows one finger, and owns the tip that it has put on the scene.
class CTipHolder : public Node {
public:
    CTipHolder(std::function<Ref<Node>()> makeTip, ETipPlace place) : m_makeTip(std::move(makeTip)), m_place(place) {
        TouchListener& listener = ListenToTouches();
        listener.began = [this](Touch& touch) { return Show(touch); };
        listener.moved = [this](Touch& touch) {
            if (Follows(touch)) m_finger.point = touch.point;
        };
        listener.cancelled = [this](Touch& touch) {
            if (Follows(touch)) Hide();
        };
        listener.ended = [this](Touch& touch) {
            if (!Follows(touch)) return;
            // A lift after 0.3 seconds leaves the tap to the button below, one after 0.8 seconds
            // doesn't.
            touch.stopped = m_shownSeconds > kLongestTapSeconds;
            Hide();
        };
    }

    void update(float seconds) override {
        m_shownSeconds += seconds;
        // Checked at each update, since the node can move away or be hidden without any event from
        // the finger.
        if (!IsUnder(m_finger) || IsInDraggedList(this)) Hide();
    }

    void onExit() override {
        Node::onExit();
        // The tip is a child of the scene, so it wouldn't go away together with the node.
        Hide();
    }

private:
    bool IsUnder(const Touch& touch) const { return IsShown() && Parent()->IsHit(touch.point); }
    bool Follows(const Touch& touch) const { return m_tip && touch.finger == m_finger.finger; }

    bool Show(const Touch& touch) {
        // A second finger is turned away while a tip is shown.
        if (m_tip || !IsUnder(touch)) return false;
        const Ref<Node> tip = m_makeTip();
        // Asked only now, because the function that makes the tip may have taken the node off the
        // scene.
        if (!tip || !IsRunning()) return false;
        PlaceTip(*tip, *Parent(), m_place);
        m_tip = tip;
        m_finger = touch;
        m_shownSeconds = 0;
        RunningScene()->Add(tip, kTipZ);
        StartUpdates();
        return true;
    }

    void Hide() {
        StopUpdates();
        // Emptied before the removal, so that a further call finds nothing to do.
        if (const Ref<Node> tip = std::exchange(m_tip, nullptr)) tip->Remove();
    }

    const std::function<Ref<Node>()> m_makeTip;
    const ETipPlace m_place;
    Ref<Node> m_tip;
    Touch m_finger;
    float m_shownSeconds = 0;
};

}  // namespace

void ShowTipOnHold(Node& node, std::function<Ref<Node>()> makeTip, ETipPlace place) {
    if (Node* former = node.Child<CTipHolder>(kHolderTag)) former->Remove();
    // An empty function only takes away the former tip.
    if (makeTip) node.Put<CTipHolder>(At(0, 0).Z(kHolderTag).Tag(kHolderTag), std::move(makeTip), place);
}
