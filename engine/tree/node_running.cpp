// Entering and leaving the running scene.
//
// First the whole tree is marked, without calling any hooks. The hooks then bring each node in line with its mark. The
// mark is checked again before every call, because the previous hook may have changed anything.
#include <algorithm>

#include "engine/tree/node.h"
#include "engine/tree/ticker.h"

namespace engine {

void Node::MarkRunning(bool running) {
    m_running = running;
    Ticker::Enlist(*this);
    for (const Ref<Node>& node : Below()) {
        if (!node->m_leaving) node->MarkRunning(running);
    }
}

void Node::CallEnterHooks() {
    if (!m_running || m_entered) return;
    m_entered = true;
    onEnter();
    CancelUnfinishedTouches();
    for (const Ref<Node>& node : std::vector(Below())) {
        // A hook may have moved this node below one that hasn't entered yet.
        if (m_entered && node->m_parent == this) node->CallEnterHooks();
    }
}

void Node::CallExitHooks() {
    if (m_running || !m_entered) return;
    // This repeats only when a hook has brought the tree back and then replaced its scene.
    const auto isOwedExit = [](const Ref<Node>& node) { return node->m_entered && !node->m_running; };
    while (!m_running && std::any_of(m_below.begin(), m_below.end(), isOwedExit)) {
        for (const Ref<Node>& node : std::vector(Below())) node->CallExitHooks();
    }
    if (!m_running && std::exchange(m_entered, false)) onExit();
}

void Node::StopAllBelow() {
    StopTimers();
    StopActions();
    for (const Ref<Node>& node : std::vector(m_below)) node->StopAllBelow();
}

}  // namespace engine
