#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/wire.h"

// The commands of the game system "recharge". It has no requests: the store tells the server of a payment.

constexpr char kRechargeSystemName[] = "recharge";

namespace s2c_recharge {
enum Id : int16_t {
    kRecharge = 101,     // SRechargeBooked, and for a card its SMonthRecharge
    kDayDiamonds = 102,  // SDayDiamonds
    kInfo = 104,         // SMonthRecharge
    kActivities = 106,   // SRechargeActivities
};
constexpr const char* SystemOf(Id) {
    return kRechargeSystemName;
}
}  // namespace s2c_recharge

struct SRechargeBooked {
    uint32_t offerId = 0;
    uint32_t paid = 0;              // both are totals
    uint32_t rechargeDiamonds = 0;  // these count for the VIP level

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << offerId << paid << rechargeDiamonds).IsError(); }
};

struct SDayDiamonds {
    uint32_t offerId = 0;
    int32_t days = 0;
    uint32_t payTime = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << offerId << days << payTime).IsError(); }
};

struct SRechargeActivities {
    std::vector<SActivityRecharge> activities;

    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<uint16_t>(packet, activities);
        return !packet.IsError();
    }
};
