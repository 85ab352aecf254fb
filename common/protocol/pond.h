#pragma once

#include <cstdint>

#include "common/world/wire.h"

// The commands of the game system "pond".

constexpr char kPondSystemName[] = "pond";

namespace c2s_pond {
enum Id : int16_t {
    kOpenShell = 101,
    kReset = 102,
    kBuyReset = 103,
};
constexpr const char* SystemOf(Id) {
    return kPondSystemName;
}
}  // namespace c2s_pond

namespace s2c_pond {
enum Id : int16_t {
    kShellOpened = 101,  // SOpenedShell
    kReset = 102,        // byte resets used today
    kResetBought = 103,  // byte resets bought today, byte resets used
};
constexpr const char* SystemOf(Id) {
    return kPondSystemName;
}
}  // namespace s2c_pond

struct SOpenedShell {
    uint8_t nextShell = 1;
    int32_t itemId = 0;
    uint8_t count = 0;
    int32_t reserved = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << nextShell << itemId << count << reserved).IsError(); }
};
