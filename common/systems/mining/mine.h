#pragma once

#include <string>
#include <vector>

#include "common/model/creature/owned_npc.h"
#include "common/model/user/line_up.h"

// One mine with the heroes who work in it: one of the player's own, or the one that the player raids.
struct CGsMiningInfoOne {
    enum Kind : uint8_t { kGold, kItems };

    bool IsEmpty() const { return id == 0; }
    // Sends the user's heroes to work: notes their slots, their hit points, and their forms for a plunderer to meet.
    bool SetHeroes(const CGameUser& user, const LineUp& slots);

    bool MakeGuards();  // from heroData

    bool SerializeSelf(qo_lib::QoPacket& packet);
    bool SerializePlunder(qo_lib::QoPacket& packet);  // reading makes the guards
    bool Save(qo_lib::QoPacket& out) { return SerializeStored(out); }
    bool Load(qo_lib::QoPacket& in) { return SerializeStored(in); }

    uint32_t id = 0;
    uint8_t kind = kGold;
    uint8_t levelIndex = 0;
    uint8_t state = 0;
    uint32_t endTime = 0;
    uint32_t lastRewardTime = 0;
    double reward = 0;  // so far
    float diamonds = 0;
    uint32_t strength = 0;

    uint64_t ownerId = 0;
    std::string ownerName;
    int16_t ownerLevel = 0;
    std::string ownerPicture;

    LineUp heroSlots = kEmptyLineUp;  // in the owner's roster
    std::array<int32_t, kLineUpSize> maxHp{};
    std::vector<char> heroData;
    std::array<COwnedNpc, kLineUpSize> guards;

private:
    void SerializeOwner(qo_lib::QoPacket& packet);
    bool SerializeStored(qo_lib::QoPacket& packet);
};
