#pragma once

#include <cstdint>

// The commands of the game system "register", the daily sign-in. What it keeps of a player travels by
// CGsRegisterMgr::_SerializeInfo.

constexpr char kRegisterSystemName[] = "register";

namespace c2s_register {
enum Id : int16_t {
    kGetReward = 101,
    kGetVipReward = 102,
};
constexpr const char* SystemOf(Id) {
    return kRegisterSystemName;
}
}  // namespace c2s_register

namespace s2c_register {
enum Id : int16_t {
    kInit = 101,  // the player's record
    kGetRewardBack = 102,
    kGetVipRewardBack = 103,
};
constexpr const char* SystemOf(Id) {
    return kRegisterSystemName;
}
}  // namespace s2c_register
