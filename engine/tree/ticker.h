#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

class Node;

// A flat list of the nodes that have something to do, so that a frame doesn't need to walk the tree. Only the engine
// uses it.
//
// It borrows the nodes. A node that is destroyed frees its place, and one that is idle or not running is dropped after
// a round.
class Ticker {
public:
    static Ticker& Get();
    static void Enlist(Node& node);  // if it runs and has an agenda
    void Vacate(size_t slot) { m_nodes[slot] = nullptr; }

    // Node by node, in the order in which they became busy: timers, then actions, then animate.
    void RunRound(float seconds);
    uint64_t Round() const { return m_round; }

private:
    void DropIdle();

    std::vector<Node*> m_nodes;
    uint64_t m_round = 0;
};

}  // namespace engine
