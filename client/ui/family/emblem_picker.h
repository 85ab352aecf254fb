#pragma once

#include <functional>
#include <string>

namespace engine {
class Node;
}

// Shows all emblems of families over the parent, and tells which one the player has touched.
void ChooseEmblem(engine::Node& parent, std::function<void(const std::string& emblem)> onChosen);
