#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/systems/orvik/fight_room.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/orvik/wait_room.h"
#include "common/world/message.h"

// The messages of the game system "orvik": the arena in which players meet with one hero each.
// Seats belong to a wait room, and heroes are named by their places in the roster.

inline constexpr char kOrvikSystemName[] = "orvik";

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

    EOrvikRoomKind roomKind = kOrvikOne;
    int32_t heroSlot = -1;
};

struct SOrvikInvitation {
    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << roomId << inviter << seats << roomKind << level).IsError();
    }

    uint32_t roomId = 0;
    std::string inviter;
    uint8_t seats = 0;  // of a side
    EOrvikRoomKind roomKind = kOrvikOne;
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

// The wait room without its seats.
using SOrvikRoomInfo = Form<&OrvikWaitRoom::SerializeInfo>;
// A fight's level and winner.
using SOrvikFight = Form<&OrvikFightRoom::Serialize>;

namespace s2c_orvik {
template <class... Fields>
using Message = SystemMessage<kOrvikSystemName, Fields...>;

constexpr Message<SOrvikInfo> kInit{101};
constexpr Message<OrvikError> kEnterHall{102};
constexpr Message<OrvikWaitRoom> kWaitInit{103};
constexpr Message<OrvikError> kStartFight{104};
constexpr Message<OrvikError> kEnterWait{105};                     // kWaitInit comes in its place when all is well
constexpr Message<int32_t, OrvikWaitRoloInfo> kMemberChange{106};  // seat, member
constexpr Message<SOrvikRoomInfo> kOwnerChange{107};
constexpr Message<OrvikError, int32_t> kChangeHero{108};  // error, hero
constexpr Message<SOrvikFight> kFightRoomInfo{109};
constexpr Message<EOrvikFightState> kFightRoomState{110};
constexpr Message<SOrvikTop> kGetTop{111};
constexpr Message<OrvikError> kInvitePlayer{112};  // also for an invitation that has gone out
constexpr Message<SOrvikInvitation> kInvited{113};
constexpr Message<OrvikError> kInviteAgree{114};
constexpr Message<> kKicked{115};
constexpr Message<uint8_t> kBuyNum{116};  // kOrvikLacksDiamonds, or else nothing is said
}  // namespace s2c_orvik

namespace c2s_orvik {
template <class... Fields>
using Request = SystemRequest<kOrvikSystemName, Fields...>;

constexpr Request<> kEnterHall{101};
constexpr Request<SOrvikChoice> kEnterWait{102, s2c_orvik::kWaitInit};
constexpr Request<> kLeaveWait{103};
constexpr Request<bool> kStartFight{104};     // look for rivals, or stop that
constexpr Request<int32_t> kChangeHero{105};  // hero
constexpr Request<> kChangeState{106};        // ready or not, in turns
constexpr Request<> kLeaveFight{107};         // once its result has been seen
constexpr Request<> kGetTop{108, s2c_orvik::kGetTop};
constexpr Request<uint64_t> kInvitePlayer{109};  // role
constexpr Request<SOrvikAgreement> kInviteAgree{110};
constexpr Request<uint64_t> kKickPlayer{111};        // role
constexpr Request<> kBuyNum{112, s2c_orvik::kInit};  // which comes for each purchase
}  // namespace c2s_orvik
