/*
 * Runs timers, actions and animations from a flat list of borrowed node pointers. A listed node's
 * agenda holds its index there, which rules out a second entry and lets its place be emptied in
 * mid-round. Each round ends by closing the gaps and renumbering.
 */
#include "engine/tree/ticker.h"

#include "engine/base/lasting.h"
#include "engine/tree/agenda.h"

namespace engine {

Ticker& Ticker::Get() {
    return Lasting<Ticker>();
}

void Ticker::Enlist(Node& node) {
    if (!node.m_running || !node.m_agenda || node.m_agenda->slot) return;
    std::vector<Node*>& nodes = Get().m_nodes;
    node.m_agenda->slot = nodes.size();
    nodes.push_back(&node);
}

void Ticker::RunRound(float seconds) {
    ++m_round;
    const size_t count = m_nodes.size();  // nodes that join in the meantime wait for the next round
    for (size_t slot = 0; slot < count; ++slot) {
        // The Ref keeps the node alive while its own callbacks run.
        const Ref<Node> node(m_nodes[slot]);
        if (!node) continue;
        Node::Agenda& agenda = *node->m_agenda;
        agenda.RunTimers(*node, seconds, m_round);
        agenda.RunActions(*node, seconds, m_round);
        if (agenda.animating && node->m_running) node->animate(seconds);
    }
    DropIdle();
}

void Ticker::DropIdle() {
    size_t kept = 0;
    for (Node* node : m_nodes) {
        if (!node) continue;
        node->m_agenda->slot.reset();
        if (!node->m_running || node->m_agenda->IsEmpty()) continue;
        node->m_agenda->slot = kept;
        // Kept nodes move forward in order: of A, null, C, the C goes from slot 2 to 1.
        m_nodes[kept++] = node;
    }
    m_nodes.resize(kept);
}

}  // namespace engine
