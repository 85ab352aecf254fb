#pragma once

#include <cstdint>

// The commands of the game system "skill", by which the client follows a fight that the server runs. Those that name
// no creature are about the player's hero in that fight. "Phase" is a byte EReleaseType and the uint16 skill id.

constexpr char kSkillSystemName[] = "skill";

namespace c2s_skill {
enum Id : int16_t {
    kUse = 101,  // uint16 skill id, byte action id, SGameTarget
};
constexpr const char* SystemOf(Id) {
    return kSkillSystemName;
}
}  // namespace c2s_skill

namespace s2c_skill {
enum Id : int16_t {
    kUseEnd = 101,          // uint16 skill id, byte EReleaseResult
    kUseBegin = 102,        // uint16 skill id
    kPreActBegin = 103,     // phase
    kPreActEnd = 104,       // phase
    kLoadingBegin = 105,    // phase
    kLoadingEnd = 106,      // phase
    kLaunchBegin = 107,     // phase
    kLaunchEnd = 108,       // phase
    kEffectAdded = 109,     // the effect, byte EDamageReason, uint32 without meaning
    kEffectRemoved = 110,   // uint16 effect id
    kDamageList = 111,      // uint32 source, byte EReleaseType, int8 count, that many SDamageData
    kPreActPlayBack = 112,  // uint16 skill id, uint32 run time
    kFlyAdded = 113,        // uint32 creature, the missile
    kFlyDelete = 114,       // uint32 creature, byte missile id, byte delete mode
    kBonus = 115,           // uint16 skill id, SReleaseUltra
    kFlyEnd = 116,          // uint32 creature, byte missile id
};
constexpr const char* SystemOf(Id) {
    return kSkillSystemName;
}
}  // namespace s2c_skill
