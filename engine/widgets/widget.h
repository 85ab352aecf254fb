#pragma once

#include <functional>
#include <memory>

#include "engine/tree/node.h"

namespace engine {

// A node that can be pressed, dimmed and cloned. It is the base of everything in a layout. Anchored in its middle.
//
// It takes a touch when it is enabled, touchable, visible and hit, and then swallows it. It takes one finger at a time.
// A touch that began always gets its end: "ended" when released inside, otherwise "cancelled", also when the widget is
// removed. Setting a value from code raises no event.
class Widget : public Node {
public:
    using TouchHandler = std::function<void(Widget& widget, TouchPhase phase, const Touch& touch)>;

    Widget();

    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);  // off: neither it nor a widget below it takes touches
    bool IsTouchable() const { return m_touchable; }
    void SetTouchable(bool touchable);  // off: touches pass through it
    bool IsBright() const { return m_bright; }
    void SetBright(bool bright);                          // off: drawn grey, with no other effect
    bool IsHighlighted() const { return m_highlighted; }  // a finger is down on it
    void SetHighlighted(bool highlighted);

    // A widget has one handler. Either call replaces it and makes the widget touchable.
    void OnTouch(TouchHandler handler);
    void OnTap(std::function<void()> handler);  // on "ended"

    // Somebody else takes over the current touch: the widget gets "cancelled" and nothing more. Its ancestors still
    // hear of the touch.
    void GiveUpTouch();

    // A copy with the widgets below it, without handlers, actions and other nodes. Null when it isn't a T.
    template <class T = Widget>
    Ref<T> Clone() const {
        return dynamic_cast<T*>(CloneTree().Get());
    }

    void onExit() override;

    // Hooks for the widget's own touch, which hit it. An override calls its base first.
    virtual bool onTouchBegan(Touch& touch);  // false: the touch passes through after all
    virtual void onTouchMoved(Touch& touch);
    virtual void onTouchEnded(Touch& touch);  // the finger was lifted, inside or outside
    virtual void onTouchCancelled(Touch& touch);

protected:
    bool IsResponsive() const;  // running, visible and touchable, and neither it nor any ancestor is disabled

    // Every widget above the one that took a touch hears of it first, the nearest first. That is how a list can be
    // dragged by its rows. A widget that hears "began" hears exactly one end: "ended" wherever the finger is lifted, or
    // "cancelled".
    virtual void onTouchBelow(Widget& /*touched*/, TouchPhase, Touch&) {}
    virtual void onStateChanged() {}  // enabled, bright or highlighted
    // A new widget of the same kind with the same content. Clone copies what every widget has, and the children.
    virtual Ref<Widget> cloneSelf() const;

private:
    struct Press;

    Ref<Widget> CloneTree() const;
    bool Takes(Vec2 point) const { return IsHit(point) && IsResponsive(); }
    bool HasShrunkFrom(Vec2 point) const;
    bool BeginPress(Touch& touch);
    void MovePress(Touch& touch);
    void EndPress(TouchPhase phase, Touch& touch);
    void EndAbove(Press& press, TouchPhase phase);
    void Tell(TouchPhase phase, const Touch& touch);

    // Both are shared with the current calls, which may replace or end them.
    std::shared_ptr<TouchHandler> m_handler;
    std::shared_ptr<Press> m_press;
    TouchListener* m_listener = nullptr;  // created when it first becomes touchable
    Rect m_unpressedBox;                  // the box at the time when the last touch began
    bool m_enabled = true;
    bool m_touchable = false;
    bool m_bright = true;
    bool m_highlighted = false;
};

}  // namespace engine
