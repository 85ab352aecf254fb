#pragma once

#include <vector>

// A row of orvikreward.csv or pveorvikreward.csv: the reward for a range of ranks.
struct SOrvikRewardInfo {
    int id = 0;
    int firstRank = 0;
    int lastRank = 0;
    std::vector<int> itemIds;
    std::vector<int> itemCounts;  // one for each item
    int money = 0;
    int diamonds = 0;
    int orvikPoints = 0;
};

const SOrvikRewardInfo* ResFindOrvikRewardInfo(int rank);
const SOrvikRewardInfo* ResFindPveOrvikRewardInfo(int rank);
const std::vector<const SOrvikRewardInfo*>& ResGetAllPveOrvikReward();

// The diamonds for a new best rank in PvE Orvik: the sum for the ranks from start + 1 to end.
float ResGetTotalDiamond(int end, int start);
