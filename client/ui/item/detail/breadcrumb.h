#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/tree/node.h"

// The trail of the items that the player has looked up, top down, the last in a rim. It is anchored at its top left.
class CGameEquipNav : public engine::Node {
public:
    static constexpr float kWidth = 76;

    explicit CGameEquipNav(float height);

    // Calls back with the place of an earlier entry that is tapped.
    void Show(const std::vector<uint32_t>& itemIds, const std::function<void(size_t)>& onEntry);
};
