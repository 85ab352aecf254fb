#pragma once

#include <cstdint>

namespace qo_lib {
class QoPacket;
}

struct SGroupInfo;

// How far a player has come with one group of heroes.
struct GroupUserInfo {
    bool Serialize(qo_lib::QoPacket& packet);
    void ResetInfo(const GroupUserInfo& other);  // takes over what a fight's bonus needs

    uint16_t id = 0;
    uint8_t level = 0;  // 0 until all its heroes were owned
    float luck = 0;     // 0 to 100

    // The group system works these out.
    const SGroupInfo* row = nullptr;
    bool active = false;  // the heroes have the bonus
    bool topLevel = false;
    uint8_t needColor = 0;  // of every hero, for the next level
    uint8_t attributeCode = 0;
    int32_t attributeValue = 0;
};
