#pragma once

#include <memory>
#include <vector>

#include "engine/tree/node.h"

namespace engine {

// What a node listens with.
struct Node::Ears {
    ~Ears();

    std::vector<Ref<TouchListener>> touches;  // the oldest first
    std::shared_ptr<const KeyHandler> keys;   // shared with a call under way
};

}  // namespace engine
