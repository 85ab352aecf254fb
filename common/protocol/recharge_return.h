#pragma once

#include <cstdint>
#include <vector>

#include "common/protocol/misc.h"

// The messages of the recharge-return wheel in the game system "misc".

enum ERechargeReturnError : uint8_t {
    kRechargeReturnAllowed,
    kRechargeReturnUsedUp,   // the VIP level allows no more spins today
    kRechargeReturnNoSpins,  // none is left of those that recharging has earned
    kRechargeReturnFailed,
};

constexpr uint8_t kOneSpin = 1;
constexpr uint8_t kTenSpins = 10;

struct SRechargeReturn {
    int32_t diamonds = 0;
    int32_t sector = 0;  // of the wheel, from 0

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << diamonds << sector).IsError(); }
};

struct SSpins {
    ERechargeReturnError error = kRechargeReturnAllowed;  // all else travels only without one
    std::vector<SRechargeReturn> results;
    uint32_t spins = 0;  // that the player has made, with these
    uint8_t spinsToday = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << error;
        if (error == kRechargeReturnAllowed) packet << results << spins << spinsToday;
        return !packet.IsError();
    }
};

namespace s2c_recharge_return {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SSpins> kSpun{134};
}  // namespace s2c_recharge_return

namespace c2s_recharge_return {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<uint8_t> kSpin{126, s2c_recharge_return::kSpun};  // kOneSpin or kTenSpins
}  // namespace c2s_recharge_return
