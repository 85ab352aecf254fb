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

// One finger, from when it is put down until it is lifted. Points are in the world.
struct Touch {
    int finger = 0;
    Vec2 start;
    Vec2 previous;
    Vec2 point;
    // A handler sets it to keep this one event from the listeners behind it. Those that lose a "began" never hear
    // of the touch; those that lose its end get "cancelled", so that nothing stays pressed.
    bool stopped = false;

    Vec2 Step() const { return point - previous; }
    Vec2 Way() const { return point - start; }
};

// Hears touches, finger by finger. Set the handlers that are needed; any may be empty.
//
// Listeners are asked by fixed priority, ascending and among equals the newest first, then in the order of the tree,
// front to back. A listener of a hidden node is asked too. A handler may change or remove any listener, also its own:
// it is called as a copy, so it keeps no state in itself.
class TouchListener : public Counted {
public:
    // Answers whether it claims the touch: only then do the other three hear of it. Empty claims every touch.
    std::function<bool(Touch&)> began;
    std::function<void(Touch&)> moved;
    std::function<void(Touch&)> ended;
    std::function<void(Touch&)> cancelled;

    bool swallows = false;  // a claim hides the touch from the listeners behind; read after each handler
    bool enabled = true;    // off: claims nothing new

    void Remove();  // for good; the reference that ListenToTouches gave is then void

private:
    friend class Node;
    friend class TouchDispatcher;

    Node* m_node = nullptr;
    std::optional<int> m_priority;
    uint64_t m_arrival = 0;
    bool m_own = false;    // part of what its node is
    bool m_lifts = false;  // those at and below its node that have no priority are asked with its own
    bool m_removed = false;
    std::vector<Touch> m_unfinished;  // held when its scene was replaced; cancelled if its node ever runs again
};

// A listener of fixed priority that belongs to no node: it hears touches on every scene until it is removed.
Ref<TouchListener> ListenToAllTouches(int priority);

// While off, no touch begins; those under way are cancelled.
void EnableTouches(bool enabled);

}  // namespace engine
