#pragma once

#include <cstdint>
#include <vector>

#include <optional>

#include "common/systems/recharge/recharge_system.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/message.h"

// The messages of the game system "recharge". It has no requests: the store tells the server of a payment.

inline constexpr char kRechargeSystemName[] = "recharge";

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

using SRechargeActivities = Rows<uint16_t, SActivityRecharge>;

// The player's card. It only follows an offer that is a card, which only the table of offers can tell.
inline void SerializeBoughtCard(qo_lib::QoPacket& packet, std::optional<SMonthRecharge>& card) {
    if (card) packet << *card;
}
using SBoughtCard = Form<&SerializeBoughtCard>;

namespace s2c_recharge {
template <class... Fields>
using Message = SystemMessage<kRechargeSystemName, Fields...>;

constexpr Message<SRechargeBooked, SBoughtCard> kRecharge{101};
constexpr Message<SDayDiamonds> kDayDiamonds{102};
constexpr Message<SMonthRecharge> kInfo{104};
constexpr Message<SRechargeActivities> kActivities{106};
}  // namespace s2c_recharge
