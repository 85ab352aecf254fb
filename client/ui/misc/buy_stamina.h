#pragma once

namespace engine {
class Node;
}

// Offers stamina for diamonds in a question on that node, or tells why none can be bought now.
// Nothing for no node, and while no hub is shown.
void ShowBuyBp(engine::Node* parent);
