// A node's listeners. The order in which they are called is decided in engine/input/.
#include <algorithm>

#include "engine/input/touch_dispatcher.h"
#include "engine/tree/ears.h"

namespace engine {

// Others may still hold a listener. Marked as removed, it ignores a later Remove() and no longer
// points to the destroyed node.
Node::Ears::~Ears() {
    for (const Ref<TouchListener>& listener : touches) {
        listener->m_node = nullptr;
        listener->m_removed = true;
    }
}

Node::Ears& Node::GetEars() {
    if (!m_ears) m_ears = std::make_unique<Ears>();
    return *m_ears;
}

// An own listener survives RemoveTouchListeners(), and goes only by its own Remove() or with the
// node.
TouchListener& Node::AddListener(std::optional<int> priority, bool own) {
    TouchListener& listener = *GetEars().touches.emplace_back(TouchDispatcher::NewListener(priority));
    listener.m_node = this;
    listener.m_own = own;
    return listener;
}

TouchListener& Node::ListenToTouches() {
    return AddListener({}, false);
}

TouchListener& Node::ListenToTouches(int priority) {
    return AddListener(priority, false);
}

TouchListener& Node::ListenToOwnTouches() {
    return AddListener({}, true);
}

TouchListener& Node::SwallowTouches() {
    TouchListener& listener = ListenToTouches();
    listener.swallows = true;
    return listener;
}

TouchListener& Node::SwallowTouches(int priority) {
    TouchListener& listener = ListenToTouches(priority);
    listener.swallows = true;
    listener.m_lifts = true;
    return listener;
}

void Node::RemoveTouchListeners() {
    if (!m_ears) return;
    // Remove() erases from the node's list, so the loop needs a copy.
    for (const Ref<TouchListener>& listener : std::vector(m_ears->touches)) {
        if (!listener->m_own) listener->Remove();
    }
}

void Node::CancelUnfinishedTouches() {
    if (!m_ears) return;
    for (const Ref<TouchListener>& listener : std::vector(m_ears->touches)) {
        // The list is emptied before the first Cancel, so a nested call can't cancel the same
        // touch twice.
        for (const Touch& touch : std::exchange(listener->m_unfinished, {})) TouchDispatcher::Cancel(*listener, touch);
    }
}

void Node::ListenToKeys(KeyHandler handler) {
    // The handler is shared so that Stage::HandOutKey can hold it during the call, even if the
    // handler replaces itself here. An empty one ends the listening.
    GetEars().keys = handler ? std::make_shared<KeyHandler>(std::move(handler)) : nullptr;
}

void TouchListener::Remove() {
    if (std::exchange(m_removed, true)) return;
    // The node's list may hold the last reference, and the handlers are still to be cleared after
    // the erase.
    const Ref<TouchListener> alive(this);
    if (Node* node = std::exchange(m_node, nullptr)) {
        auto& listeners = node->m_ears->touches;
        listeners.erase(std::find(listeners.begin(), listeners.end(), this));
    } else {
        TouchDispatcher::Get().RemoveFree(*this);
    }
    // The listener may still be held elsewhere, so its handlers are emptied too.
    began = nullptr;
    moved = ended = cancelled = nullptr;
}

}  // namespace engine
