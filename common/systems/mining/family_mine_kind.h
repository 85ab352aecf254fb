#pragma once

#include <array>
#include <optional>
#include <vector>

// One of the three kinds of family mines: the rewards for the family that owns it, and the strength of the guards while
// no family does.
struct SFamilyMineKind {
    float upPower = 1;  // of all its defenders
    int color = 0;
    int star = 0;
    int level = 0;
    int hp = 0;

    int exp = 0;
    int dailyMoney = 0;
    int dailyDiamonds = 0;
    int weeklyFragments = 0;
    int weeklyMoney = 0;
    int weeklyDiamonds = 0;
    std::vector<int> weeklyItems;
    std::vector<int> weeklyItemCounts;  // beside them
};

using FamilyMineKinds = std::array<SFamilyMineKind, 3>;

// From the section "mining". Nothing, and a line in the log, when a list does not hold one entry for each kind.
std::optional<FamilyMineKinds> ReadFamilyMineKinds();
