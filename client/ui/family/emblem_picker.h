#pragma once

#include <functional>
#include <string>

namespace engine {
class Node;
}

// Shows all family emblems over the parent, and reports the one that the player has tapped.
void ChooseEmblem(engine::Node& parent, std::function<void(const std::string& emblem)> onChosen);
