#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/ref.h"

namespace engine {

class Node;

enum class TouchPhase { kBegan, kMoved, kEnded, kCancelled };

// One finger, from when it touches the screen until it is lifted. Points are in the world.
struct Touch {
    int finger = 0;
    Vec2 start;
    Vec2 previous;
    Vec2 point;
    // A handler sets this to hide the event from the listeners behind it. Listeners that miss a "began" don't hear the
    // rest of that touch either. Listeners that miss the end get "cancelled", so nothing stays pressed.
    bool stopped = false;

    Vec2 Step() const { return point - previous; }
    Vec2 Way() const { return point - start; }
};

// Hears touches, finger by finger. Set only the handlers you need.
//
// Listeners are called by ascending fixed priority, and the newest first among equals. The others follow in the order
// of the tree, from front to back. Listeners of hidden nodes are called too. A handler may change or remove any
// listener, even its own: a copy of it is called, so a handler must not keep state in itself.
class TouchListener : public Counted {
public:
    // Returns whether the listener claims the touch. Only then are the other three called. An empty handler claims
    // every touch.
    std::function<bool(Touch&)> began;
    std::function<void(Touch&)> moved;
    std::function<void(Touch&)> ended;
    std::function<void(Touch&)> cancelled;

    bool swallows = false;  // a claim hides the touch from the listeners behind; checked after each handler
    bool enabled = true;    // off: claims no new touches

    void Remove();  // forever; the reference that ListenToTouches gave becomes invalid

private:
    friend class Node;
    friend class TouchDispatcher;

    Node* m_node = nullptr;
    std::optional<int> m_priority;
    uint64_t m_arrival = 0;
    bool m_own = false;    // belongs to the node's own kind, such as a widget's touch handling
    bool m_lifts = false;  // listeners at and below this node that have no priority use this one's
    bool m_removed = false;
    std::vector<Touch> m_unfinished;  // held when its scene was replaced; cancelled if its node ever runs again
};

// A listener with a fixed priority that belongs to no node. It hears touches in every scene until it is removed.
Ref<TouchListener> ListenToAllTouches(int priority);

// While this is off, no touch begins, and current touches are cancelled.
void EnableTouches(bool enabled);

}  // namespace engine
