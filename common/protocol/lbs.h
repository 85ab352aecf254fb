#pragma once

#include <cstdint>
#include <string>

#include "common/model/record/record_io.h"
#include "common/model/user/line_up.h"
#include "common/model/user/user.h"
#include "common/systems/lbs/lbs_system.h"
#include "common/world/wire.h"

// The commands of the game system "lbs": duels with players nearby.

namespace c2s_lbs {
enum Id : int16_t {
    kEnterHall = 101,  // bool: and open it
    kBuyNum = 102,
    kFightAsk = 103,     // SDuelCall
    kFightAnswer = 104,  // SDuelCall, to the challenger
    kFightCancel = 105,  // uint64 opponent, int32 the opponent's server
};
constexpr const char* SystemOf(Id) {
    return kLbsSystemName;
}
}  // namespace c2s_lbs

namespace s2c_lbs {
enum Id : int16_t {
    kHallEntered = 101,     // byte LBSError, bool: and open it, SDuelCounts, LineUp
    kNumBought = 102,       // byte LBSError; with 0 the SDuelCounts
    kChallenged = 103,      // SDuelChallenge
    kFightAsked = 104,      // byte LBSError
    kFightAnswered = 105,   // bool: accepted
    kFightRoomState = 106,  // byte LBSFightRoom::EState
    kFightRoomInfo = 107,   // int8: the side that has won, or -1
    kFightCancelled = 108,  // uint64 challenger
};
constexpr const char* SystemOf(Id) {
    return kLbsSystemName;
}
}  // namespace s2c_lbs

struct SDuelCall {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << hasLineUp << opponentId << serverId;
        if (hasLineUp) packet << lineUp;
        return !packet.IsError();
    }

    bool hasLineUp = false;  // an answer without one is a refusal
    uint64_t opponentId = 0;
    int32_t serverId = 0;  // the player's own
    LineUp lineUp = kEmptyLineUp;
};

struct SDuelChallenge {
    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << isChallenge << challengerId << name << serverId).IsError();
    }

    bool isChallenge = true;  // otherwise the client only stores the opponent
    uint64_t challengerId = 0;
    std::string name;
    int32_t serverId = 0;
};

struct SDuelCounts {
    SDuelCounts() = default;
    explicit SDuelCounts(const CGameUser& user)
        : freeFights(user.lbs.freeFights), boughtFights(user.lbs.boughtFights), score(user.lbs.fragments) {}

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << freeFights << boughtFights << score).IsError(); }
    void CopyTo(CGameUser& user) const {
        user.lbs.freeFights = freeFights;
        user.lbs.boughtFights = boughtFights;
        user.lbs.fragments = score;
    }

    int8_t freeFights = 0;
    int8_t boughtFights = 0;
    int32_t score = 0;
};
