/*
 * Holds removed nodes in one shared list until the outermost guard ends.
 */
#include "engine/tree/reprieve.h"

#include "engine/base/lasting.h"
#include "engine/tree/node.h"

namespace engine {
namespace {

struct Reprieved {
    int depth = 0;
    std::vector<Ref<Node>> nodes;
};

}  // namespace

Reprieve::Reprieve() {
    ++Lasting<Reprieved>().depth;
}

// The list is swapped out before its nodes are destroyed, while the depth is still 1. Nodes that
// their destructors remove land in the new list, and the loop takes them next.
Reprieve::~Reprieve() {
    Reprieved& reprieved = Lasting<Reprieved>();
    // A destructor may remove further nodes.
    while (reprieved.depth == 1 && !reprieved.nodes.empty()) std::exchange(reprieved.nodes, {});
    --reprieved.depth;
}

bool Reprieve::IsInForce() {
    return Lasting<Reprieved>().depth > 0;
}

void Reprieve::Grant(Ref<Node> node) {
    Lasting<Reprieved>().nodes.push_back(std::move(node));
}

}  // namespace engine
