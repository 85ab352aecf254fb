#pragma once

#include <array>
#include <cstdint>

#include "common/systems/mark/mark_record.h"
#include "common/world/message.h"

// The messages of the game system "mark". A place is an EMarkPlace.

inline constexpr char kMarkSystemName[] = "mark";

enum EMarkWash : uint8_t { kWashForGold = 1, kWashForDiamonds = 2 };
enum EWashChoice : uint8_t { kKeepWash = 1, kDropWash = 2 };

using SMarks = std::array<MarkUserInfo, 2>;  // the left and the right one

struct SMarkWash {
    uint8_t place = 0;
    uint8_t error = 0;  // an EMarkError
    MarkUserInfo mark;  // only what a wash offers travels, and nothing with an error

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << place << error;
        if (error == 0) mark.SerializeWash(packet);
        return !packet.IsError();
    }
};

namespace s2c_mark {
template <class... Fields>
using Message = SystemMessage<kMarkSystemName, Fields...>;

constexpr Message<SMarks> kInfo{101};
constexpr Message<uint8_t, uint8_t> kEngraved{102};    // place, the mark's type
constexpr Message<uint8_t, uint8_t> kCleared{103};     // place, EMarkError
constexpr Message<uint8_t, uint8_t> kLevelledUp{104};  // place, EMarkError
constexpr Message<SMarkWash> kWashed{105};
constexpr Message<uint8_t, uint8_t> kSettled{106};  // place, EWashChoice
}  // namespace s2c_mark

namespace c2s_mark {
template <class... Fields>
using Request = SystemRequest<kMarkSystemName, Fields...>;

// Place and the mark's type. The reply has no result, so the server refuses with a toast.
constexpr Request<uint8_t, uint8_t> kEngrave{101, s2c_mark::kEngraved, ERefusal::kByMessage};
constexpr Request<uint8_t> kClear{102, s2c_mark::kCleared};         // place
constexpr Request<uint8_t> kLevelUp{103, s2c_mark::kLevelledUp};    // place
constexpr Request<uint8_t, uint8_t> kWash{104, s2c_mark::kWashed};  // place, EMarkWash
constexpr Request<uint8_t, uint8_t> kSettle{105};                   // place, EWashChoice
}  // namespace c2s_mark
