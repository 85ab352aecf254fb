#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/world/message.h"

// The messages between the client and the list server. A packet holds one.

// Unlike all others, these messages have a byte as their number.
template <class... Fields>
struct ListMessage : Message<Fields...> {
    using Message<Fields...>::Message;
};

template <class... Fields>
qo_lib::QoPacket& operator<<(qo_lib::QoPacket& out, const ListMessage<Fields...>& message) {
    out.WriteByte(static_cast<uint8_t>(message.id));
    return out;
}

template <class... Fields, class... Given>
qo_lib::QoPacket& WriteMessage(qo_lib::QoPacket& out, const ListMessage<Fields...>& message, const Given&... given) {
    static_assert(sizeof...(Fields) == sizeof...(Given), "the message has more or fewer fields");
    out << message;
    (WriteField<Fields>(out, given), ...);
    return out;
}

struct SAreaRequest {
    int16_t lastServerId = 0;
    uint16_t areaGroup = 0;
    uint32_t tableVersion = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << lastServerId << areaGroup << tableVersion).IsError();
    }
};

// A server that the player can choose. Servers that were merged into it are its sub-servers.
struct SAreaInfo {
    enum State : int32_t { kClosed = 1, kNew = 2, kRecommended = 3, kHot = 4 };

    bool SerializeToc(qo_lib::QoPacket& packet) {
        packet << reserved << serverId << name << host << port << state << subServerIds << subServerNames;
        return !packet.IsError();
    }

    int16_t reserved = 0;
    int16_t serverId = 0;
    int16_t areaId = 0;  // not on the wire: the id of the listed server, also for its sub-servers
    std::string name;
    std::string host;  // where the login goes
    int32_t port = 0;
    int32_t state = 0;
    std::vector<int32_t> subServerIds;
    std::vector<std::string> subServerNames;
};

struct SListedArea {
    bool open = true;
    SAreaInfo area;

    bool Serialize(qo_lib::QoPacket& packet) { return area.SerializeToc(packet << open); }
};

struct SAreaList {
    std::vector<SListedArea> areas;
    std::string loginHost;  // where own accounts are registered and checked
    int32_t loginPort = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << areas << loginHost << loginPort).IsError(); }
};

// The table of the servers' groups only travels when the client has another version of it.
struct SAreaAnswer {
    uint32_t knownVersion = 0;  // the client's, as in its request
    uint32_t version = 0;
    std::string groups;
    SAreaList list;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << version;
        if (version != knownVersion) packet << groups;
        return !(packet << list).IsError();
    }
};
using SSentAreas = Form<&SAreaAnswer::Serialize>;

// The game's own account of a user who has logged in at the channel.
struct SChannelLogin {
    std::string account;
    std::string token;  // of the game login

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << account << token).IsError(); }
};

namespace list2c {
constexpr ListMessage<int32_t, Result<uint8_t, SChannelLogin>> kSdkCheck{12};  // the request's seed, login
constexpr ListMessage<SSentAreas> kAreas{17};
constexpr ListMessage<std::vector<int32_t>> kRecharge{31};  // the channel's offers
}  // namespace list2c

namespace c2list {
constexpr ListMessage<SAreaRequest> kAreas{17};
constexpr ListMessage<std::string> kRecharge{40};  // channel
// SDK, the channel's user, token of the SDK, app, seed
constexpr ListMessage<std::string, std::string, std::string, std::string, int32_t> kSdkCheck{47};
}  // namespace c2list
