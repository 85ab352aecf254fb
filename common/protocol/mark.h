#pragma once

#include <array>
#include <cstdint>

#include "common/systems/mark/mark_record.h"
#include "common/systems/mark/mark_system.h"
#include "common/world/message.h"

// The messages of the game system "mark".

inline constexpr char kMarkSystemName[] = "mark";

enum EMarkWash : uint8_t { kWashForGold = 1, kWashForDiamonds = 2 };
enum EWashChoice : uint8_t { kKeepWash = 1, kDropWash = 2 };

using SMarks = std::array<MarkUserInfo, 2>;  // the left and the right one

struct SMarkWash {
    EMarkPlace place{};
    EMarkError error = kMarkOk;
    MarkUserInfo mark;  // only what a wash offers travels, and nothing with an error

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << place << error;
        if (error == kMarkOk) mark.SerializeWash(packet);
        return !packet.IsError();
    }
};

namespace s2c_mark {
template <class... Fields>
using Message = SystemMessage<kMarkSystemName, Fields...>;

constexpr Message<SMarks> kInfo{101};
constexpr Message<EMarkPlace, uint8_t> kEngraved{102};  // place, the mark's type
constexpr Message<EMarkPlace, EMarkError> kCleared{103};
constexpr Message<EMarkPlace, EMarkError> kLevelledUp{104};
constexpr Message<SMarkWash> kWashed{105};
constexpr Message<EMarkPlace, EWashChoice> kSettled{106};
}  // namespace s2c_mark

namespace c2s_mark {
template <class... Fields>
using Request = SystemRequest<kMarkSystemName, Fields...>;

// Place and the mark's type. The reply has no result, so the server refuses with a toast.
constexpr Request<EMarkPlace, uint8_t> kEngrave{101, s2c_mark::kEngraved, ERefusal::kByMessage};
constexpr Request<EMarkPlace> kClear{102, s2c_mark::kCleared};
constexpr Request<EMarkPlace> kLevelUp{103, s2c_mark::kLevelledUp};
constexpr Request<EMarkPlace, EMarkWash> kWash{104, s2c_mark::kWashed};
constexpr Request<EMarkPlace, EWashChoice> kSettle{105};
}  // namespace c2s_mark
