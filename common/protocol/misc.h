#pragma once

#include <cstdint>

// The commands of the game system "misc": the small features of a player's account.

constexpr char kMiscSystemName[] = "misc";

enum EHeadKind : uint8_t {
    kHeroHead = 0,     // its id is the npc id of one of the player's heroes
    kSpecialHead = 1,  // a row of headtable.csv; so is every other kind
};

namespace c2s_misc {
enum Id : int16_t {
    kChangeName = 101,  // string name; a refusal is a system message
    kChangeHead = 103,  // byte EHeadKind, uint32 head id
    kBuyBp = 105,
    kBuyLeaveExp = 124,
};
}

namespace s2c_misc {
enum Id : int16_t {
    kChangeName = 102,      // byte "renamed", only to a player whose own is 0; string name, uint32 renames
    kChangeHead = 103,      // uint32 head id
    kBuyBpBack = 105,       // byte EBuyBpResult
    kChatServerInfo = 110,  // string host, int32 port
    kLeaveExp = 133,        // of the last absence: uint32 experience, uint32 seconds
};
}
