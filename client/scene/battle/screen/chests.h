#pragma once

#include <string>
#include <vector>

#include "engine/tree/layer.h"

class CCounter;
class CGameNpc;

// The loot of fallen enemies: gold, which is counted at once, and chests, which stay until the player taps them or the
// heroes move on.
class CFightChests : public engine::Layer {
public:
    CFightChests(CCounter& gold, CCounter& chests);

    void ShowDropItem(const CGameNpc& enemy, engine::Vec2 place);
    void CollectAll();

private:
    void DropChest(const std::string& itemIcon, engine::Vec2 from, engine::Vec2 to);
    void Open(engine::Node& chest, const std::string& itemIcon);
    void Count(int chests);

    CCounter& m_goldCounter;
    CCounter& m_chestCounter;
    int m_gold = 0;
    int m_collected = 0;
};
