/*
 * Keeps the free and bought tickets of each kind apart, and counts purchases separately, so that
 * using a bought ticket doesn't make room for another purchase.
 */
#include "common/systems/explore/explore_tickets.h"

#include <algorithm>

#include "qo_lib/packet.h"

// A new day replaces the free tickets and lets the bought ones stay; kLimitsOnly changes nothing
// but the purchase limits.
void CExplorSD::upData(const std::array<uint8_t, kKinds>& free, const std::array<int32_t, kKinds>& maxPurchases,
                       Update mode) {
    if (mode == kFirstTime) lockTime = 0;
    for (int kind = 0; kind < kKinds; ++kind) {
        Tickets& held = tickets[kind];
        if (mode == kFirstTime || mode == kNewDay) held.free = free[kind];
        if (mode == kFirstTime) held.bought = 0;
        if (mode == kNewDay) held.purchases = 0;
        held.maxPurchases = maxPurchases[kind];
    }
}

void CExplorSD::AddExploreSD(int kind) {
    if (!IsKind(kind)) return;
    Tickets& held = tickets[kind];
    if (held.bought < UINT8_MAX) ++held.bought;
    if (held.purchases < INT32_MAX) ++held.purchases;
}

// With 2 free and 3 bought, using 4 leaves 0 free and 1 bought. A count beyond what is held
// empties both and reports nothing, so ask GetCount first.
void CExplorSD::SubExploreSD(int kind, int count) {
    if (!IsKind(kind) || count < 1) return;
    Tickets& held = tickets[kind];
    const int free = std::min<int>(count, held.free);
    held.free -= free;
    held.bought -= std::min<int>(count - free, held.bought);
}

int CExplorSD::GetCount(int kind) const {
    return IsKind(kind) ? tickets[kind].free + tickets[kind].bought : 0;
}

bool CExplorSD::IsBuy(int kind) const {
    return IsKind(kind) && (tickets[kind].maxPurchases < 0 || tickets[kind].purchases < tickets[kind].maxPurchases);
}

bool CExplorSD::Serialize(qo_lib::QoPacket& packet, uint8_t version) {
    if (version == kVersion) {
        packet << lockTime;
        for (Tickets& held : tickets) packet << held.free << held.bought << held.purchases << held.maxPurchases;
    }
    return !packet.IsError();
}
