#pragma once

#include <cstdint>

#include "common/protocol/login_server.h"

// What the client and the game server say to each other, beside the messages of the game systems
// (kGameSystemMessage). A command begins with its int16 id; a packet from the server may hold several.

namespace c2s {
enum Id : int16_t {
    kLogin = 2001,        // SGameLogin
    kCreateRole = 2003,   // string name
    kQuit = 2004,         // nothing
    kReconnect = 2006,    // SReconnect
    kSwitchEnded = 2051,  // byte ESwitchEnd, to the home server after the reconnect
    kJoinAcross = 2052,   // SJoinAcross, to the server that was switched to
};
}

namespace s2c {
enum Id : int16_t {
    kCloseReason = 1,       // string
    kLoginRet = 2001,       // byte, not used
    kRoleList = 2002,       // byte, 0: the account has no role yet
    kCreateRoleRet = 2003,  // byte, 0: created
    kEnterGame = 2004,      // the user's object reference; uint64 database id; byte mode; the user; SWorldEntry
    kReconnectRet = 2005,   // byte, 0: accepted
    kEnterUpdate = 2006,    // uint32 new object id; byte mode; the user; uint32 server time
    kWaiting = 2021,        // int32 place in the queue, 0: no longer waiting
    kConnectAcross = 2051,  // SConnectAcross
    kKusoTime = 2055,       // uint32
};
}

enum ESwitchEnd : uint8_t { kSwitchUnreachable = 1, kSwitchDropped = 2 };

struct SGameLogin {
    SGameTicket ticket;
    uint32_t token = 0;  // the client's secret for later reconnects
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SGameLogin& login) {
    return packet << login.ticket << login.token;
}

// What follows the user when the player enters the game.
struct SWorldEntry {
    int32_t authority = 0;
    uint32_t serverTime = 0;
    bool firstFightDone = false;  // else the tutorial fight begins
    uint64_t locationRecordId = 0;
    bool newRole = false;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SWorldEntry& entry) {
    return packet << entry.authority << entry.serverTime << entry.firstFightDone << entry.locationRecordId
                  << entry.newRole;
}

struct SReconnect {
    uint64_t loginId = 0;
    uint32_t token = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SReconnect& request) {
    return packet << request.loginId << request.token;
}

struct SConnectAcross {
    int32_t key = 0;
    SServerAddress server;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SConnectAcross& order) {
    return packet << order.key << order.server;
}

struct SJoinAcross {
    int32_t areaId = 0;
    uint64_t userId = 0;
    int32_t key = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SJoinAcross& join) {
    return packet << join.areaId << join.userId << join.key;
}
