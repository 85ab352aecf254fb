#pragma once

#include <cstdint>
#include <string>

#include "common/world/wire.h"

// The commands of the game system "sync", which keeps the player's values and the creatures of a server-run fight
// alike on both ends. "Amount" is an int32 or uint32 total followed by the int32 change.

constexpr char kSyncSystemName[] = "sync";

namespace c2s_sync {
enum Id : int16_t {
    kMoveBegin = 101,      // int8 direction, byte action id
    kPoseBegin = 102,      // string pose, bool loop, byte action id
    kIdleBegin = 103,      // byte action id
    kMoveUpdate = 104,     // int16 target x
    kGetServerTime = 105,  // nothing
    kLocation = 106,       // SLocation
    kKuso = 107,           // nothing
};
constexpr const char* SystemOf(Id) {
    return kSyncSystemName;
}
}  // namespace c2s_sync

namespace s2c_sync {
enum Id : int16_t {
    kStamina = 101,          // int16 points, uint32 their time, uint32 server time
    kMoney = 102,            // amount
    kDiamonds = 103,         // amount
    kActionBegin = 104,      // uint32 creature, int16 x, block
    kSysMsg = 105,           // string, byte flags
    kCreatureDie = 106,      // uint32 creature, uint32 killer, byte kind
    kShownAttributes = 107,  // int16 flags, uint32 creature; by flag 1 a byte, 2 an int32, 4 an int32
    kCreatureRevive = 108,   // uint32 creature, uint32 reviver, float, int16 x
    kActionUpdate = 109,     // uint32 creature, int16 x
    kEffects = 110,          // uint32 creature, its effects
    kSpecialState = 111,     // int16 bits
    kFury = 112,             // uint32 creature, int32 change
    kSkillPoints = 113,      // byte points, uint32 their time, byte
    kExp = 114,              // byte is the user, or else also int32 roster index; int32 exp
    kCharm = 115,            // uint32 hero id, byte count
    kOrvikPatch = 116,       // amount
    kLevelUp = 117,          // uint16 level
    kBabelPatch = 118,       // amount
    kServerTime = 119,       // uint32 seconds
    kPosition = 120,         // uint32 creature, int32 x
    kShowImage = 121,        // string frame
    kLbsFragment = 122,      // amount
    kUserUpdate = 123,       // byte mode, the user
    kRewardVip = 124,        // uint32
    kFeats = 125,            // amount
    kCrossDay = 127,         // byte flag; for 1 the user's daily values
    kPveOrvikPatch = 128,    // amount
    kMapBackground = 129,    // string, string, uint32
    kModelRate = 130,        // uint32 creature, float, float, float, uint32
    kKusoData = 131,         // uint32 end time, block
};
constexpr const char* SystemOf(Id) {
    return kSyncSystemName;
}
}  // namespace s2c_sync

// Where the player's device is: the id of its record at the location service, or else a text.
struct SLocation {
    bool byRecord = false;
    uint64_t recordId = 0;
    std::string text;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << byRecord;
        return !(byRecord ? packet << recordId : packet << text).IsError();
    }
};
