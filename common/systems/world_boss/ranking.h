#pragma once

#include <cstdint>
#include <string>

namespace qo_lib {
class QoPacket;
}

// What a player has done to the world boss of the day.
struct WorldBossRanking {
    bool SerializeTop(qo_lib::QoPacket& packet);    // as clients see it
    bool SerializeTopDB(qo_lib::QoPacket& packet);  // as servers keep it

    uint64_t id = 0;  // of the player's role
    std::string name;
    uint16_t level = 0;
    uint32_t damage = 0;
    uint32_t time = 0;  // of the last attack, in server time; with equal damage, the earlier player comes first
    uint32_t rank = 0;  // from 1
    bool rewardTaken = false;
};
