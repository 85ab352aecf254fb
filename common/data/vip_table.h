#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A row of vip.csv.
struct SVipInfo {
    struct SHandRate {
        uint8_t multiplier = 0;
        int cumulativeWeight = 0;  // the sum of its own weight and all weights before it
    };

    uint8_t level = 0;
    uint32_t needRecharge = 0;
    uint8_t handMaxCount = 0;
    uint8_t babelCount = 0;
    uint8_t familyCount = 0;

    // Each list holds one price for every purchase that the level allows.
    std::vector<int> buyBp;
    std::vector<int> resetDungeon;
    std::vector<int> pondBuy;
    std::vector<int> babelFast;
    std::vector<int> pveOrvikBuy;
    std::vector<int> worldBossCd;
    std::vector<int> orvikBuy;
    std::vector<int> miningBuy;
    std::vector<int> lbsBuy;
    std::vector<int> skillPointBuy;
    std::vector<int> exploreBuy;

    uint8_t pondReset = 0;
    uint8_t skillPointMax = 0;
    uint8_t miningPlunder = 0;
    std::string intro;
    int worldBossMoneyLow = 0;
    float worldBossMoneyRate = 0;
    uint8_t rechargeReturn = 0;
    std::vector<SHandRate> handRates;  // of the golden hand
    int handWeightTotal = 0;
};

const SVipInfo* ResFindVipInof(uint8_t level);
uint32_t GetVipLV(uint32_t rechargeTotal);  // 1 or more
