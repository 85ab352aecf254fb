#pragma once

#include <memory>
#include <vector>

#include "engine/tree/node.h"

namespace engine {

// A node's listeners.
struct Node::Ears {
    ~Ears();

    std::vector<Ref<TouchListener>> touches;  // the oldest first
    std::shared_ptr<const KeyHandler> keys;   // shared with the current call
};

}  // namespace engine
