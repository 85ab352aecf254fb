#pragma once

#include <array>
#include <cstdint>
#include <vector>

// A row of drop.csv: the possible loot of a battle.
struct SDropInfo {
    struct SIDandCount {
        int itemId = 0;
        uint8_t count = 0;
    };
    // Drops after a random number of plays between the two limits.
    struct SCountedDrop {
        int16_t id = 0;
        uint8_t count = 0;
        int minPlays = 0;
        int maxPlays = 0;
    };
    struct SCountRate {
        uint8_t count = 0;
        uint16_t cumulativeWeight = 0;  // the sum of its own weight and all weights before it
        int itemId = 0;
    };
    struct SGroup {
        int minDrops = 0;
        int maxDrops = 0;
        std::vector<SCountRate> rates;
        uint16_t weightTotal = 0;
        std::vector<uint16_t> allotment;  // running totals, one for each enemy of the wave
        uint16_t allotTotal = 0;
    };

    int id = 0;
    std::vector<SIDandCount> fixedDrops;
    std::vector<SCountedDrop> countedDrops;
    std::array<SGroup, 3> groups;  // one for each wave
};

const SDropInfo* ResFindDropInfo(uint32_t id);

// How running activities change the drops. This isn't table data, and ResourceExit keeps it.
void SetDropRate(int position, uint8_t rate);  // positions 1 to 6
int GetDropRate(int position);                 // 1 unless it has been set

// Two sets of drop kinds. A kind is bit (kind mod 32). Set returns the new set, UnSet the kind's bit.
int SetDropImpType(int kind);
int UnSetDropImgType(int kind);
bool IsDropImpType(int kind);
int SetExtraDropImpType(int kind);
int UnSetExtraDropImgType(int kind);
bool IsExtraDropImpType(int kind);
