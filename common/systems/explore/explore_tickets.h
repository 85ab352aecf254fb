#pragma once

#include <array>
#include <cstdint>

namespace qo_lib {
class QoPacket;
}

// A player's tickets for the three places of one special exploration. A kind outside 0 to 2 has no tickets, and none
// can be bought.
class CExplorSD {
public:
    static constexpr int kKinds = 3;
    static constexpr uint8_t kVersion = 1;
    enum Update : uint8_t { kFirstTime, kNewDay, kLimitsOnly };

    struct Tickets {
        uint8_t free = 0;
        uint8_t bought = 0;
        int32_t purchases = 0;     // today
        int32_t maxPurchases = 0;  // below 0: any number
    };

    void upData(const std::array<uint8_t, kKinds>& free, const std::array<int32_t, kKinds>& maxPurchases, Update mode);
    void AddExploreSD(int kind);             // one was bought
    void SubExploreSD(int kind, int count);  // uses the free ones first
    bool IsCount(int kind) const { return GetCount(kind) > 0; }
    int GetCount(int kind) const;
    bool IsBuy(int kind) const;

    static bool IsKind(int kind) { return kind >= 0 && kind < kKinds; }

    bool Serialize(qo_lib::QoPacket& packet, uint8_t version);  // another version than kVersion has no fields

    uint32_t lockTime = 0;
    std::array<Tickets, kKinds> tickets;
};
