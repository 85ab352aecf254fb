#pragma once

#include <cstdint>

#include "common/systems/register/register_system.h"
#include "common/world/message.h"

// The messages of the game system "register", the daily sign-in.

inline constexpr char kRegisterSystemName[] = "register";

// What the game system keeps of a player.
using SSignInRecord = Form<&CGsRegisterMgr::_SerializeInfo>;

namespace s2c_register {
template <class... Fields>
using Message = SystemMessage<kRegisterSystemName, Fields...>;

constexpr Message<SSignInRecord> kInit{101};
constexpr Message<> kGetRewardBack{102};
constexpr Message<> kGetVipRewardBack{103};
}  // namespace s2c_register

namespace c2s_register {
template <class... Fields>
using Request = SystemRequest<kRegisterSystemName, Fields...>;

constexpr Request<> kGetReward{101};
constexpr Request<> kGetVipReward{102};
}  // namespace c2s_register
