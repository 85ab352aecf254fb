#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "qo_lib/packet.h"

// What the client and the list server say to each other. A packet holds one command and begins with a byte.

namespace c2list {
enum Id : uint8_t {
    kAreas = 17,     // SAreaRequest
    kRecharge = 40,  // string channel id
    kSdkCheck = 47,  // strings SDK id, channel user id, SDK token, app id; int32 seed
};
}

namespace list2c {
enum Id : uint8_t {
    kSdkCheck = 12,  // int32 the seed; byte result; for 0 strings account, token of the game login
    kAreas = 17,     // uint32 table version; string table, unless the client has that version; SAreaList
    kRecharge = 31,  // vector<int32> recharge ids
};
}

struct SAreaRequest {
    int16_t lastServerId = 0;
    uint16_t areaGroup = 0;
    uint32_t tableVersion = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SAreaRequest& request) {
    return packet << request.lastServerId << request.areaGroup << request.tableVersion;
}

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
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SListedArea& listed) {
    packet << listed.open;
    listed.area.SerializeToc(packet);
    return packet;
}

struct SAreaList {
    std::vector<SListedArea> areas;
    std::string loginHost;  // where own accounts are registered and checked
    int32_t loginPort = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SAreaList& list) {
    return packet << list.areas << list.loginHost << list.loginPort;
}
