/*
 * Turns the raw events of a touch listener into one press at a time for each widget. A press
 * begins only when the widget is hit and responsive; as a rule its ancestors hear a phase first,
 * then its own hooks, which pass it on to the handler. The press is shared, so a call in progress
 * can go on using it while a hook gives the touch up, ends it or removes the widget. Begin and
 * move therefore ask again whether the widget still runs before they call further.
 */
#include "engine/widgets/widget.h"

#include <utility>
#include <vector>

namespace engine {

// The one touch that a widget has taken.
struct Widget::Press {
    Touch touch;                     // its last known state
    std::vector<Ref<Widget>> above;  // the ancestors that heard it begin, the nearest first
    bool held = false;               // the widget itself heard it begin and hasn't given it up
    bool givenUp = false;
};

namespace {

Widget* WidgetAbove(const Node& node) {
    for (Node* above = node.Parent(); above; above = above->Parent()) {
        if (auto* widget = dynamic_cast<Widget*>(above)) return widget;
    }
    return nullptr;
}

}  // namespace

Widget::Widget() {
    SetAnchor(kMiddle);
}

void Widget::SetEnabled(bool enabled) {
    if (std::exchange(m_enabled, enabled) == enabled) return;
    // Set directly, because SetHighlighted would call onStateChanged a second time.
    if (!enabled) m_highlighted = false;
    onStateChanged();
}

void Widget::SetTouchable(bool touchable) {
    m_touchable = touchable;
    if (!touchable) SetHighlighted(false);
    // The listener is made once and stays when the widget is made untouchable; from then on Takes
    // refuses the touches.
    if (!touchable || m_listener) return;

    m_listener = &ListenToOwnTouches();
    m_listener->swallows = true;
    m_listener->began = [this](Touch& touch) { return BeginPress(touch); };
    m_listener->moved = [this](Touch& touch) { MovePress(touch); };
    m_listener->ended = [this](Touch& touch) { EndPress(TouchPhase::kEnded, touch); };
    m_listener->cancelled = [this](Touch& touch) { EndPress(TouchPhase::kCancelled, touch); };
}

void Widget::SetBright(bool bright) {
    if (std::exchange(m_bright, bright) == bright) return;
    SetGrey(!bright);
    onStateChanged();
}

void Widget::SetHighlighted(bool highlighted) {
    if (std::exchange(m_highlighted, highlighted) != highlighted) onStateChanged();
}

void Widget::OnTouch(TouchHandler handler) {
    m_handler = handler ? std::make_shared<TouchHandler>(std::move(handler)) : nullptr;
    SetTouchable(true);
}

void Widget::OnTap(std::function<void()> handler) {
    OnTouch([tapped = std::move(handler)](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::kEnded && tapped) tapped();
    });
}

void Widget::GiveUpTouch() {
    const std::shared_ptr<Press> press = m_press;
    if (!press) return;
    const Ref<Widget> alive(this);
    // Stops BeginPress when an ancestor calls this before the widget itself has heard of the
    // touch.
    press->givenUp = true;
    // held is cleared before the call, so the real end of the touch later reaches the ancestors
    // but not this widget again.
    if (std::exchange(press->held, false)) onTouchCancelled(press->touch);
}

// The listener's "cancelled" may come later, or never in an outgoing scene. The touch must not hold the ancestors until
// then.
void Widget::onExit() {
    Node::onExit();
    const std::shared_ptr<Press> press = m_press;
    if (!press) return;
    SetHighlighted(false);
    // m_press stays, so a later "cancelled" can still reach the widget's own hook, but it finds no
    // ancestors left in the list.
    EndAbove(*press, TouchPhase::kCancelled);
}

bool Widget::onTouchBegan(Touch& touch) {
    SetHighlighted(true);
    Tell(TouchPhase::kBegan, touch);
    return true;
}

void Widget::onTouchMoved(Touch& touch) {
    // Sliding off the widget drops the highlight, and sliding back restores it.
    SetHighlighted(Takes(touch.point));
    Tell(TouchPhase::kMoved, touch);
}

void Widget::onTouchEnded(Touch& touch) {
    SetHighlighted(false);
    Tell(Takes(touch.point) || HasShrunkFrom(touch.point) ? TouchPhase::kEnded : TouchPhase::kCancelled, touch);
}

void Widget::onTouchCancelled(Touch& touch) {
    SetHighlighted(false);
    Tell(TouchPhase::kCancelled, touch);
}

Ref<Widget> Widget::cloneSelf() const {
    return create<Widget>();
}

Ref<Widget> Widget::CloneTree() const {
    const Ref<Widget> copy = cloneSelf();
    if (!copy) return nullptr;
    copy->SetEnabled(m_enabled);
    copy->SetTouchable(m_touchable);
    copy->SetBright(m_bright);
    copy->CopyLookFrom(*this);
    for (const Ref<Node>& child : Children()) {
        if (const auto* widget = dynamic_cast<const Widget*>(child.Get())) copy->Add(widget->CloneTree());
    }
    return copy;
}

bool Widget::IsResponsive() const {
    if (!m_touchable || !IsRunning() || !IsShown()) return false;
    for (const Widget* widget = this; widget; widget = WidgetAbove(*widget)) {
        if (!widget->m_enabled) return false;
    }
    return true;
}

// A button that shrinks while it is pressed must not slip away from a finger near its edge.
bool Widget::HasShrunkFrom(Vec2 point) const {
    // The old box is in the parent's space, so the point is converted to it. If the box was 100
    // wide at the start and is 90 now, a release at its old edge still counts as inside.
    return Parent() && IsResponsive() && Box().width < m_unpressedBox.width &&
           m_unpressedBox.Contains(Parent()->ToLocal(point));
}

// From here on, any call may remove the widget from the scene.
bool Widget::BeginPress(Touch& touch) {
    if (m_press || !Takes(touch.point)) return false;
    const auto press = m_press = std::make_shared<Press>();
    press->touch = touch;
    // Taken before any hook runs, since a hook may shrink the widget.
    m_unpressedBox = Box();

    for (Ref<Widget> above = WidgetAbove(*this); above && IsRunning(); above = WidgetAbove(*above)) {
        // Listed before it is called, so that it gets its end even if it removes the widget during
        // the call.
        press->above.push_back(above);
        above->onTouchBelow(*this, TouchPhase::kBegan, touch);
    }
    // After GiveUpTouch the touch still counts as taken, and the listed ancestors go on hearing
    // its moves and its end.
    if (!IsRunning() || press->givenUp) return true;

    press->held = true;
    if (onTouchBegan(touch)) return true;
    // Cleared first, so that EndPress sends "cancelled" to the ancestors only and not to the hook
    // that has just refused the touch.
    press->held = false;
    SetHighlighted(false);
    EndPress(TouchPhase::kCancelled, touch);
    return false;
}

void Widget::MovePress(Touch& touch) {
    const std::shared_ptr<Press> press = m_press;
    if (!press || press->touch.finger != touch.finger) return;
    press->touch = touch;
    // The list can be emptied during a call, so its size is read anew in each round.
    for (size_t i = 0; i < press->above.size() && IsRunning(); ++i) {
        const Ref<Widget> above = press->above[i];
        above->onTouchBelow(*this, TouchPhase::kMoved, touch);
    }
    if (press->held && IsRunning()) onTouchMoved(touch);
}

void Widget::EndPress(TouchPhase phase, Touch& touch) {
    const std::shared_ptr<Press> press = m_press;
    if (!press || press->touch.finger != touch.finger) return;
    press->touch = touch;
    EndAbove(*press, phase);
    // Reset after the ancestors, which can still call GiveUpTouch while they hear the end, and
    // before the widget's own hook, which finds no press left.
    m_press.reset();
    if (!std::exchange(press->held, false)) return;
    if (phase == TouchPhase::kEnded) {
        onTouchEnded(touch);
    } else {
        onTouchCancelled(touch);
    }
}

// Each one leaves the list before it is called, so that an end during this call reaches only the others.
void Widget::EndAbove(Press& press, TouchPhase phase) {
    while (!press.above.empty()) {
        const Ref<Widget> above = press.above.front();
        press.above.erase(press.above.begin());
        above->onTouchBelow(*this, phase, press.touch);
    }
}

void Widget::Tell(TouchPhase phase, const Touch& touch) {
    const std::shared_ptr<TouchHandler> handler = m_handler;
    if (handler) (*handler)(*this, phase, touch);
}

}  // namespace engine
