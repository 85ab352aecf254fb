#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Node;
}

// Another player, as somebody's list shows him.
struct SPlayerCard {
    uint64_t id = 0;  // of the role
    std::string name;
    std::string head;  // the picture
    int level = 0;
    std::string family;
};

// Tells who he is, and lets the player whisper to him or block him. It lies over the parent, which may go at any time.
void ShowPlayerCard(engine::Node& parent, SPlayerCard player);
