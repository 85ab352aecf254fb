#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/world/wire.h"

// The commands of the game system "explore". An area's id travels as a uint32.

constexpr char kExploreSystemName[] = "explore";

namespace c2s_explore {
enum Id : int16_t {
    kSaveLineUp = 101,  // LineUp
    kEnterArea = 102,   // byte tab, uint32 area
    kOpen = 103,        // byte tab
    kBuySpecial = 105,  // SSpecialTicket
    kBuyTickets = 106,  // byte stage type
};
constexpr const char* SystemOf(Id) {
    return kExploreSystemName;
}
}  // namespace c2s_explore

namespace s2c_explore {
enum Id : int16_t {
    kTickets = 101,         // SExploreChange
    kAreaEntered = 102,     // byte EExploreAreaError, uint32 area
    kOpened = 103,          // SExploreTabs
    kSpecialBought = 105,   // SSpecialBought
    kSpecialTickets = 106,  // both CExplorSD
    kTicketsBought = 107,   // byte EExploreBuyError, byte stage type
};
constexpr const char* SystemOf(Id) {
    return kExploreSystemName;
}
}  // namespace s2c_explore

struct SSpecialTicket {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << record << kind << areaId).IsError(); }

    uint8_t record = 0;  // of the player's two CExplorSD
    uint8_t kind = 0;
    uint32_t areaId = 0;
};

struct SSpecialBought {
    static constexpr uint8_t kOutdated = 9;  // the client has offered what is not to be had; the record follows

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << result << ticket;
        return result == kOutdated && !packet.IsError() ? tickets.Serialize(packet, CExplorSD::kVersion)
                                                        : !packet.IsError();
    }

    uint8_t result = 0;
    SSpecialTicket ticket;
    CExplorSD tickets;
};

// What a fight or a sweep has left of one kind of tickets.
struct SExploreChange {
    enum EKind : uint8_t { kShared, kPlace, kSpecial };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << kind;
        if (kind == kPlace) packet << place;
        if (kind <= kPlace) return !(packet << count << coolDownEnd).IsError();
        if (kind != kSpecial) packet.SetError();
        return !(packet << place << ticketKind << count << bought).IsError();
    }

    uint8_t kind = kShared;
    uint8_t place = 0;  // of the three with tickets of their own; or which CExplorSD
    uint8_t ticketKind = 0;
    uint8_t count = 0;   // of a special kind the free ones
    uint8_t bought = 0;  // of a special kind alone
    uint32_t coolDownEnd = 0;
};

// Which areas are open today, in the order of the configuration's lists.
struct SExploreTabs {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << shownTab << unused;
        for (std::vector<uint8_t>& tab : isOpen) {
            SerializeList<uint8_t>(packet, tab, [&packet](uint8_t& flag) { packet << flag; });
        }
        return !packet.IsError();
    }

    uint8_t shownTab = 0;
    uint8_t unused = 0;
    std::array<std::vector<uint8_t>, 3> isOpen;
};
