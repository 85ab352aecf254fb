#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/world/wire.h"

// The commands of the game system "hero". "Hero" is a hero's object id.

constexpr char kHeroSystemName[] = "hero";

namespace c2s_hero {
enum Id : int16_t {
    kCall = 101,            // uint32 npc id
    kAddSkillLevel = 102,   // uint32 hero, uint32 skill id
    kAdvance = 103,         // uint32 hero
    kEvolve = 104,          // uint32 hero
    kAddHelpHero = 106,     // uint32 stage id
    kRemoveHelpHero = 107,  // nothing
    kTalentLevel = 108,     // uint32 hero
    kTalentRefresh = 109,   // byte ETalentRefresh, uint32 hero
    kSkillLevels = 110,     // SSkillLevels
};
constexpr const char* SystemOf(Id) {
    return kHeroSystemName;
}
}  // namespace c2s_hero

namespace s2c_hero {
enum Id : int16_t {
    kAdded = 101,          // int16 roster index, the hero
    kAddSkillLevel = 102,  // uint32 hero, uint32 skill id
    kAdvanced = 103,       // SHeroAdvance
    kEvolved = 104,        // uint32 hero, byte star level
    kCalled = 105,         // uint32 npc id, 0 for a refusal
    kTalentLevel = 108,    // STalentLevel
    kTalentRefresh = 109,  // STalentDraw
    kSkillLevels = 110,    // SSkillLevels
};
constexpr const char* SystemOf(Id) {
    return kHeroSystemName;
}
}  // namespace s2c_hero

// The levels wanted, or those that a hero has.
struct SSkillLevels {
    struct SEntry {
        bool Serialize(qo_lib::QoPacket& packet) { return !(packet << skillId << level).IsError(); }

        uint32_t skillId = 0;
        uint8_t level = 0;
    };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << heroIndex;
        SerializeList<uint8_t>(packet, entries);
        return !packet.IsError();
    }

    int32_t heroIndex = 0;  // in the roster
    std::vector<SEntry> entries;
};

struct SHeroAdvance {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << heroId << colorLevel << enchantPoints << hasTalent;
        if (hasTalent) packet << talentType << talentValue;
        return !packet.IsError();
    }

    uint32_t heroId = 0;  // 0 for a refusal
    uint8_t colorLevel = 0;
    uint32_t enchantPoints = 0;
    bool hasTalent = false;
    uint8_t talentType = 0;
    int32_t talentValue = 0;
};

struct STalentLevel {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << result;
        if (result == 0) packet << heroId << value;
        return !packet.IsError();
    }

    uint8_t result = 0;  // an ETalentError
    uint32_t heroId = 0;
    int32_t value = 0;
};

struct STalentDraw {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << result;
        if (result == 0) packet << heroId << type << value;
        return !packet.IsError();
    }

    uint8_t result = 0;  // an ETalentError
    uint32_t heroId = 0;
    uint8_t type = 0;
    int32_t value = 0;
};
