#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/world/wire.h"

// The commands of the game system "orvik": the arena in which players meet with one hero each. "Result" is a byte
// OrvikError.

constexpr char kOrvikSystemName[] = "orvik";

namespace c2s_orvik {
enum Id : int16_t {
    kEnterHall = 101,
    kEnterWait = 102,  // SOrvikChoice
    kLeaveWait = 103,
    kStartFight = 104,    // bool: look for rivals, or stop that
    kChangeHero = 105,    // int32 place in the roster
    kChangeState = 106,   // ready or not, in turns
    kLeaveFight = 107,    // once its result has been seen
    kGetTop = 108,        // nothing
    kInvitePlayer = 109,  // uint64 role
    kInviteAgree = 110,   // SOrvikAgreement
    kKickPlayer = 111,    // uint64 role
    kBuyNum = 112,
};
constexpr const char* SystemOf(Id) {
    return kOrvikSystemName;
}
}  // namespace c2s_orvik

namespace s2c_orvik {
enum Id : int16_t {
    kInit = 101,            // SOrvikInfo
    kEnterHall = 102,       // result
    kWaitInit = 103,        // OrvikWaitRoom
    kStartFight = 104,      // result
    kEnterWait = 105,       // result
    kMemberChange = 106,    // int32 seat, OrvikWaitRoloInfo
    kOwnerChange = 107,     // OrvikWaitRoom::SerializeInfo
    kChangeHero = 108,      // result, int32 place in the roster
    kFightRoomInfo = 109,   // OrvikFightRoom
    kFightRoomState = 110,  // byte EOrvikFightState
    kGetTop = 111,          // SOrvikTop
    kInvitePlayer = 112,    // result, also of an invitation that has gone out
    kInvited = 113,         // SOrvikInvitation
    kInviteAgree = 114,     // result
    kKicked = 115,          // nothing
    kBuyNum = 116,          // byte kOrvikLacksDiamonds, or else nothing is said
};
constexpr const char* SystemOf(Id) {
    return kOrvikSystemName;
}
}  // namespace s2c_orvik

constexpr uint8_t kOrvikLacksDiamonds = 11;

// What the hall shows of the player.
struct SOrvikInfo {
    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << patches << score << freeFights << boughtFights << rank << heroSlot).IsError();
    }

    int32_t patches = 0;
    uint32_t score = 0;
    int8_t freeFights = 0;
    int8_t boughtFights = 0;
    uint32_t rank = 0;
    int32_t heroSlot = -1;
};

struct SOrvikChoice {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << roomKind << heroSlot).IsError(); }

    uint8_t roomKind = 0;  // an EOrvikRoomKind
    int32_t heroSlot = -1;
};

struct SOrvikInvitation {
    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << roomId << inviter << seats << roomKind << level).IsError();
    }

    uint32_t roomId = 0;
    std::string inviter;
    uint8_t seats = 0;  // of a side
    uint8_t roomKind = 0;
    uint16_t level = 0;  // the inviter's
};

struct SOrvikAgreement {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << roomId << isInMap << choice).IsError(); }

    uint32_t roomId = 0;
    bool isInMap = false;  // the player can't see the room yet
    SOrvikChoice choice;
};

// One of the best.
struct OrvikRanking {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << name << time << score << level).IsError(); }

    std::string name;
    uint32_t time = 0;  // when the score was reached
    uint32_t score = 0;
    uint16_t level = 0;
};

constexpr size_t kOrvikTopSize = 20;

struct SOrvikTop {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << isNew;
        if (isNew) SerializeList<uint8_t>(packet, rows);
        return !packet.IsError();
    }

    bool isNew = false;  // else what the client has still holds
    std::vector<OrvikRanking> rows;
};
