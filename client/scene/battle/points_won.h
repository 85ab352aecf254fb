#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/core/reactions.h"

class CGameUser;

// How many of a mode's points the player has won in a fight. The servers only send how many the player has.
//
//     const CPointsWon badges("arena badges", "CURRENCY_ORVIK", OwnBadges);
//     arena.gains = [](const CMap&, bool) { return badges.Tell(); };
class CPointsWon {
public:
    CPointsWon(const char* name, const char* currencyKey, int32_t (*read)(const CGameUser&));

    std::vector<std::string> Tell() const;  // "Arena badges +30", or nothing while there are none

private:
    const char* const m_currencyKey;
    int32_t (*const m_read)(const CGameUser&);
    int32_t m_before = 0;
    const RegisterReactions m_reactions;
};
