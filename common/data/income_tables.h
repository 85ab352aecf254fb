#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {
class QoExpr;
}

// A row of register.csv: the reward for signing in on one day. A formula is null when its cell is empty.
struct SRegisterInfo {
    int id = 0;
    int month = 0;
    int day = 0;
    int needVip = 0;  // for the VIP reward
    int showRewardIcon = 0;
    qo_lib::QoExpr* showRewardNum = nullptr;
    qo_lib::QoExpr* reward = nullptr;
    qo_lib::QoExpr* vipReward = nullptr;
};

// A row of goldenhand.csv: gold for diamonds.
struct SGoldHand {
    uint16_t use = 0;  // the first, second... use of the day
    int diamonds = 0;
    int gold = 0;
};

// A row of growth.csv: a payment of the growth fund.
struct SGrowth {
    enum EType : uint8_t { kByLevel, kByBuyers };

    uint16_t id = 0;  // below 128
    std::string icon;
    uint8_t type = kByLevel;  // every other number counts as kByBuyers
    uint32_t diamonds = 0;
    int limit = 0;  // the required level of the player, or number of buyers of the fund
};

const SRegisterInfo* ResFindRegisterInfo(uint32_t id);
const SGoldHand* ResFindGoldHand(uint32_t use);
const SGrowth* ResFindGrowInfo(uint32_t id);
const std::vector<const SGrowth*>& GetAllGrow(uint8_t type);  // the rows of type 0, or all others; last row first
