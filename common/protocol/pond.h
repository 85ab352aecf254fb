#pragma once

#include <cstdint>

#include "common/world/message.h"

// The messages of the game system "pond".

inline constexpr char kPondSystemName[] = "pond";

struct SOpenedShell {
    uint8_t nextShell = 1;
    int32_t itemId = 0;
    uint8_t count = 0;
    int32_t reserved = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << nextShell << itemId << count << reserved).IsError(); }
};

namespace s2c_pond {
template <class... Fields>
using Message = SystemMessage<kPondSystemName, Fields...>;

constexpr Message<SOpenedShell> kShellOpened{101};
constexpr Message<uint8_t> kReset{102};                 // resets used today
constexpr Message<uint8_t, uint8_t> kResetBought{103};  // resets bought today, resets used
}  // namespace s2c_pond

namespace c2s_pond {
template <class... Fields>
using Request = SystemRequest<kPondSystemName, Fields...>;

// No answer has a result, so the server refuses with a toast.
constexpr Request<> kOpenShell{101, s2c_pond::kShellOpened, ERefusal::kByMessage};
constexpr Request<> kReset{102, s2c_pond::kReset, ERefusal::kByMessage};
constexpr Request<> kBuyReset{103, s2c_pond::kResetBought, ERefusal::kByMessage};
}  // namespace c2s_pond
