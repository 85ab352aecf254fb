#pragma once

namespace engine {
class Node;
}

// Offers stamina for diamonds in a question on the given node, or tells why none can be bought now. Does nothing
// without a node, and while no hub is shown.
void ShowBuyBp(engine::Node* parent);
