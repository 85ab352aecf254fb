#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/tree/node.h"
#include "engine/tree/performance.h"

namespace engine {

// What a node does as time passes. A round is one pass of the Ticker. Whatever begins during a round first runs in the
// next one.
struct Node::Agenda {
    struct Timer {
        Operation operation = nullptr;  // null marks a free place, so that stopping one moves nothing during a loop
        float interval = 0;
        bool repeats = false;
        double elapsed = 0;
        uint64_t round = 0;
    };

    ~Agenda();

    bool IsEmpty() const;
    void RunTimers(Node& node, float seconds, uint64_t round);
    void RunActions(Node& node, float seconds, uint64_t round);

    std::vector<Timer> timers;
    std::vector<Ref<Performance>> actions;
    Performance::Turns turns{};
    bool animating = false;
    std::optional<size_t> slot;  // in the Ticker's list
};

}  // namespace engine
