#pragma once

#include <optional>
#include <vector>

#include "engine/input/touch.h"

namespace engine {

// Tracks all fingers on the screen and the listeners that claimed them. Only the engine uses it; the game uses touch.h.
//
// Every claim ends with exactly one "ended" or "cancelled", unless its listener is removed. A claim is always
// removed from its list before the last call, so handlers may call the dispatcher.
class TouchDispatcher {
public:
    static TouchDispatcher& Get();
    static Ref<TouchListener> NewListener(std::optional<int> priority);
    static void Cancel(TouchListener& listener, Touch touch);

    Ref<TouchListener> AddFree(int priority);  // a listener that belongs to no node
    void RemoveFree(const TouchListener& listener);

    void Dispatch(TouchPhase phase, int finger, Vec2 point);
    // For a part of the tree that is built anew under a finger: the nodes whose listeners hold it, and then a second
    // "began", where the finger is now, for the nodes that replace them.
    std::vector<Ref<Node>> HoldersOf(int finger) const;
    void AskAgain(const std::vector<Ref<Node>>& nodes, int finger);
    bool Give(TouchListener& listener, int finger);  // a claim without "began"; false for a finger that isn't down
    void SetEnabled(bool enabled);
    void CancelAll();
    void EndClaimsOffScene();  // the touches of nodes that have just stopped running
    void Clear();              // without calling anybody

private:
    using Listeners = std::vector<Ref<TouchListener>>;

    struct Finger : Counted {
        Touch touch;
        Listeners claims;  // in the order in which they claimed the touch
        bool lifted = false;
    };

    static bool Hears(const TouchListener& listener);
    static const TouchListener* RankOf(const TouchListener& listener);
    Listeners InOrderOfAsking() const;
    Ref<Finger> FindDown(int id) const;
    void Begin(int id, Vec2 point);
    void Ask(Finger& finger, const Listeners& listeners);
    void Move(Finger& finger);
    void End(Finger& finger, bool cancelled);

    std::vector<Ref<Finger>> m_fingers;
    Listeners m_free;
    bool m_enabled = true;
};

}  // namespace engine
