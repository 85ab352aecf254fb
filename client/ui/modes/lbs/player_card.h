#pragma once

namespace engine {
class Node;
}
struct BaiDuUserInfo;

// Tells who somebody nearby is, and lets the player challenge him. It lies over the parent.
void ShowDuelist(engine::Node& parent, const BaiDuUserInfo& player);
