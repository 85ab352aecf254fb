#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Node;
}

// Another player, as shown in a list.
struct SPlayerCard {
    uint64_t id = 0;  // of the role
    std::string name;
    std::string head;  // the picture
    int level = 0;
    std::string family;
};

// Shows who the player is, with buttons for private messages and for blocking. It lies over the parent, which may be
// removed at any time.
void ShowPlayerCard(engine::Node& parent, SPlayerCard player);
