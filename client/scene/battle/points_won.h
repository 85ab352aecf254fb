#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/core/reactions.h"
#include "common/systems/shop/currencies.h"

// How much of a mode's currency the player has won in a fight. The servers only send how much the player has.
//
//     const CPointsWon badges("arena badges", kCostOrvik);
//     arena.gains = [](const CMap&, bool) { return badges.Tell(); };
class CPointsWon {
public:
    CPointsWon(const char* name, ECostType currency);

    std::vector<std::string> Tell() const;  // "Arena badges +30", or nothing while there are none

private:
    const SCurrency& m_currency;
    int32_t m_before = 0;
    const RegisterReactions m_reactions;
};
