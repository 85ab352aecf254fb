#pragma once

#include <optional>
#include <vector>

#include "engine/input/touch.h"

namespace engine {

// Knows the fingers that are down and who has claimed each. The engine's own: the game uses touch.h.
//
// Every claim ends with exactly one "ended" or "cancelled", unless its listener is removed. So a claim is always
// taken off its list before its last call, and handlers may call back into the dispatcher.
class TouchDispatcher {
public:
    static TouchDispatcher& Get();
    static Ref<TouchListener> NewListener(std::optional<int> priority);
    static void Cancel(TouchListener& listener, Touch touch);

    Ref<TouchListener> AddFree(int priority);  // one that belongs to no node
    void RemoveFree(const TouchListener& listener);

    void Dispatch(TouchPhase phase, int finger, Vec2 point);
    void SetEnabled(bool enabled);
    void CancelAll();
    void EndClaimsOffScene();  // of the nodes that have just stopped running
    void Clear();              // calls nobody

private:
    using Listeners = std::vector<Ref<TouchListener>>;

    struct Finger : Counted {
        Touch touch;
        Listeners claims;  // in the order in which they were made
        bool lifted = false;
    };

    static bool Hears(const TouchListener& listener);
    static const TouchListener* RankOf(const TouchListener& listener);
    Listeners InOrderOfAsking() const;
    void Begin(int id, Vec2 point);
    void Move(Finger& finger);
    void End(Finger& finger, bool cancelled);

    std::vector<Ref<Finger>> m_fingers;
    Listeners m_free;
    bool m_enabled = true;
};

}  // namespace engine
