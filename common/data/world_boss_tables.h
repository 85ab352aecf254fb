#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {
class QoExpr;
}

// A row of worldbossinfo.csv: the boss of one weekday.
struct SWorldBossInfo {
    int id = 0;
    uint8_t weekday = 0;  // 0 is Sunday
    std::string headIcon;
    std::string description;
    std::string recommendation;
    int bossId = 0;
    int mapId = 0;
    std::vector<int> killIcons;
    std::vector<qo_lib::QoExpr*> killNums;  // one for each icon
    std::vector<qo_lib::QoExpr*> killRewards;
    std::vector<int> partIcons;  // for taking part
    std::vector<qo_lib::QoExpr*> partNums;
    std::vector<qo_lib::QoExpr*> partRewards;
};

// A row of worldbossreward.csv: the reward for a range of ranks on one weekday.
struct SWorldBossRewardInfo {
    int id = 0;
    uint8_t weekday = 0;
    int firstRank = 0;
    int lastRank = 0;
    std::vector<int> rewardIcons;
    std::vector<qo_lib::QoExpr*> rewardNums;  // one for each icon
    std::vector<qo_lib::QoExpr*> rewards;
    std::string icon;
};

// A row of worldbossmaxdmg.csv.
struct SWorldBossMaxDmgInfo {
    int id = 0;
    uint16_t level = 0;
    int maxDamage = 0;
};

// For the weekday of the server's local time, this many seconds ago.
const SWorldBossInfo* ResFindWoldBossInfo(int secondsBack);
const SWorldBossRewardInfo* ResFindWoldBossRewardInfo(int rank, int secondsBack);
const std::vector<const SWorldBossRewardInfo*>& ResGetAllWorldBossReward();
const SWorldBossMaxDmgInfo* ResFindWorldBossMaxDmgInfo(uint16_t level);
