#pragma once

namespace engine {
class Node;
}
struct BaiDuUserInfo;

// Shows a player nearby, who can be challenged here. It lies over the parent.
void ShowDuelist(engine::Node& parent, const BaiDuUserInfo& player);
