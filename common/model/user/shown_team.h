#pragma once

#include <array>
#include <cstdint>

#include "common/model/user/line_up.h"
#include "common/world/wire.h"

class CGameUser;

// A hero as other players see it in a list.
struct SShownHero {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << npcId << level << color << stars).IsError(); }

    int16_t npcId = 0;  // 0 for an empty place
    int16_t level = 1;
    uint8_t color = 1;
    uint8_t stars = 1;
};
using ShownTeam = std::array<SShownHero, kLineUpSize>;

ShownTeam DescribeTeam(const CGameUser& user, const LineUp& lineUp);
