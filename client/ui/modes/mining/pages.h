#pragma once

#include <vector>

#include "engine/tree/node.h"

class CGameUser;
class CGamMiningBackUI;

constexpr engine::Size kMiningPageSize{840, 460};

// A page of the mining hall, with what the line below it tells.
struct MiningPosInfo {
    enum EKind { kMine, kPlunder, kReward, kMain };

    EKind kind = kMain;
    int mineKind = 0;      // a CGsMiningInfoOne::Kind
    uint32_t endTime = 0;  // of a mine
    int amount = 0;        // its yield, or what a plunder brings
    engine::Ref<engine::Node> page;
};

// From the left to the right: his mines, then his plunder or what it has brought, and last the way to new ones. The
// pages belong into that hall.
std::vector<MiningPosInfo> MakeMiningPages(CGamMiningBackUI& hall, CGameUser& user);
void HideCollecting(engine::Node& page);  // its reward is taken
