#pragma once

#include <cstdint>
#include <string>

#include "common/world/wire.h"

// The commands of the game system "misc": the small features of a player's account.

constexpr char kMiscSystemName[] = "misc";

enum EHeadKind : uint8_t {
    kHeroHead = 0,     // its id is the npc id of one of the player's heroes
    kSpecialHead = 1,  // a row of headtable.csv; so is every other kind
};

namespace c2s_misc {
enum Id : int16_t {
    kChangeName = 101,  // string name
    kChangeHead = 103,  // SHeadChoice
    kBuyBp = 105,
    kBuySp = 107,      // the answer is s2c_sync::kSkillPoints
    kGmCommand = 110,  // string command, from a "-" on; the answer is a line in the system log
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_misc

namespace s2c_misc {
enum Id : int16_t {
    kChangeName = 102,      // SNameChange
    kChangeHead = 103,      // uint32 head id
    kBuyBpBack = 105,       // byte EBuyBpResult
    kChatServerInfo = 110,  // SChatServerInfo
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_misc

struct SHeadChoice {
    uint8_t kind = kHeroHead;  // an EHeadKind
    uint32_t headId = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << kind << headId).IsError(); }
};

// The player's name after a request to change it. A refusal contains the current one.
struct SNameChange {
    bool wasRenamed = false;  // before this request. It does not travel: both ends know it
    uint8_t renamed = 1;
    std::string name;
    uint32_t renames = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        if (!wasRenamed) packet << renamed;
        return !(packet << name << renames).IsError();
    }
};

struct SChatServerInfo {
    std::string host;
    int32_t port = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << host << port).IsError(); }
};
