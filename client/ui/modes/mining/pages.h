#pragma once

#include <vector>

#include "engine/tree/node.h"

class CGameUser;
class CGamMiningBackUI;

constexpr engine::Size kMiningPageSize{840, 460};

// A page of the mining hall, with the text for the line below it.
struct MiningPosInfo {
    enum EKind { kMine, kPlunder, kReward, kMain };

    EKind kind = kMain;
    int mineKind = 0;      // a CGsMiningInfoOne::Kind
    uint32_t endTime = 0;  // of a mine
    int amount = 0;        // its yield, or the loot of a raid
    engine::Ref<engine::Node> page;
};

// From left to right: the player's mines, then the raid or its loot, and finally the page for new mines. The pages
// belong to that hall.
std::vector<MiningPosInfo> MakeMiningPages(CGamMiningBackUI& hall, CGameUser& user);
void HideCollecting(engine::Node& page);  // its reward is taken
