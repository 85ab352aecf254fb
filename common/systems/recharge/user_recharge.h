#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "common/world/wire.h"

namespace qo_lib {
class QoDict;
}

constexpr uint8_t RECHARGE_MONTH_VERSION = 3;
constexpr uint8_t RECHARGE_VERSION = 8;

// A month card, or a longer one: it pays diamonds every day.
struct SMonthRecharge {
    bool Serialize(qo_lib::QoPacket& packet);  // with its version; can also read older ones

    uint32_t id = 0;
    uint32_t lastPayTime = 0;
    uint32_t serverValue = 0;
    int32_t daysLeft = 0;  // only in the oldest form
    uint32_t endTime = 0;
    int32_t extraDays = 0;
    uint8_t kind = 0;  // the type of the offer that bought it
};

// What a player's purchases with real money have left behind.
//
// It is written in the newest version and loaded from any older one. A version from the future loads as nothing.
class CGameUserRecharge {
public:
    // The server's own notes. The rules only carry them.
    struct Note {
        std::string text;
        uint32_t first = 0;
        uint8_t state = 0;
        uint32_t second = 0;
        std::array<SBitSet<1>, 2> marks;
    };
    struct Notes {
        SBitSet<2> marks;
        uint8_t state = 0;
        uint32_t value = 0;
        std::array<Note, 2> entries;
    };

    // Offers with a bonus for the first purchase. One with an id above 63 never counts as used.
    void addRechargeOne(uint32_t offerId) { m_usedOffers.Set(offerId); }
    bool IsRechargeOne(uint32_t offerId) const { return m_usedOffers.Test(offerId); }

    SMonthRecharge& GetMonthRecharge() { return m_monthCard; }
    void setMonthRecharge(const SMonthRecharge& card) { m_monthCard = card; }

    bool Serialize(qo_lib::QoPacket& packet);
    bool Load(qo_lib::QoDict& record);
    bool Save(qo_lib::QoDict& record);

    Notes notes;

private:
    void SerializeStored(qo_lib::QoPacket& block);
    void SerializeVersion(qo_lib::QoPacket& packet, uint8_t version);
    void ReadCardList(qo_lib::QoPacket& in);

    SBitSet<8> m_usedOffers;
    SMonthRecharge m_monthCard;
};
