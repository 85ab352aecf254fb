#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/explore/explore_tickets.h"
#include "common/world/message.h"

// The messages of the game system "explore". An area is named by its id. A tab is one of the exploration's window.

inline constexpr char kExploreSystemName[] = "explore";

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

// Both records of the player.
struct SSpecialTickets {
    bool Serialize(qo_lib::QoPacket& packet) {
        for (CExplorSD& record : records) record.Serialize(packet, CExplorSD::kVersion);
        return !packet.IsError();
    }

    std::array<CExplorSD, 2> records;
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

    EKind kind = kShared;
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

namespace s2c_explore {
template <class... Fields>
using Message = SystemMessage<kExploreSystemName, Fields...>;

constexpr Message<SExploreChange> kTickets{101};
constexpr Message<EExploreAreaError, uint32_t> kAreaEntered{102};  // error, area
constexpr Message<SExploreTabs> kOpened{103};
constexpr Message<SSpecialBought> kSpecialBought{105};
constexpr Message<SSpecialTickets> kSpecialTickets{106};
constexpr Message<EExploreBuyError, uint8_t> kTicketsBought{107};  // error, stage type
}  // namespace s2c_explore

namespace c2s_explore {
template <class... Fields>
using Request = SystemRequest<kExploreSystemName, Fields...>;

constexpr Request<LineUp> kSaveLineUp{101};
constexpr Request<uint8_t, uint32_t> kEnterArea{102, s2c_explore::kAreaEntered};  // tab, area
constexpr Request<uint8_t> kOpen{103, s2c_explore::kOpened};                      // tab
constexpr Request<SSpecialTicket> kBuySpecial{105, s2c_explore::kSpecialBought};
constexpr Request<uint8_t> kBuyTickets{106, s2c_explore::kTicketsBought};  // stage type
}  // namespace c2s_explore
