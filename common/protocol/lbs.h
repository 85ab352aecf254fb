#pragma once

#include <cstdint>
#include <string>

#include "common/model/record/record_io.h"
#include "common/model/user/line_up.h"
#include "common/model/user/user.h"
#include "common/systems/lbs/lbs_fight_room.h"
#include "common/systems/lbs/lbs_system.h"
#include "common/world/message.h"

// The messages of the game system "lbs": duels with players nearby.

struct SDuelCall {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << hasLineUp << opponentId << serverId;
        if (hasLineUp) packet << lineUp;
        return !packet.IsError();
    }

    bool hasLineUp = false;  // an answer without one is a refusal
    uint64_t opponentId = 0;
    int32_t serverId = 0;  // the opponent's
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

namespace s2c_lbs {
template <class... Fields>
using Message = SystemMessage<kLbsSystemName, Fields...>;

constexpr Message<LBSError, bool, SDuelCounts, LineUp> kHallEntered{101};  // error, to be opened, counts, line-up
constexpr Message<Result<LBSError, SDuelCounts>> kNumBought{102};
constexpr Message<SDuelChallenge> kChallenged{103};
constexpr Message<LBSError> kFightAsked{104};
constexpr Message<bool> kFightAnswered{105};  // accepted
constexpr Message<LBSFightRoom::EState> kFightRoomState{106};
constexpr Message<int8_t> kFightRoomInfo{107};     // the side that has won, or LBSFightRoom::kNoResult
constexpr Message<uint64_t> kFightCancelled{108};  // challenger
}  // namespace s2c_lbs

namespace c2s_lbs {
template <class... Fields>
using Request = SystemRequest<kLbsSystemName, Fields...>;

constexpr Request<bool> kEnterHall{101, s2c_lbs::kHallEntered};  // to be opened
constexpr Request<bool> kUpdateHall{101};                        // the same request, but nobody waits for the reply
constexpr Request<> kBuyNum{102, s2c_lbs::kNumBought};
constexpr Request<SDuelCall> kFightAsk{103};
constexpr Request<SDuelCall> kFightAnswer{104};          // to the challenger
constexpr Request<uint64_t, int32_t> kFightCancel{105};  // opponent, the opponent's server
}  // namespace c2s_lbs
