#pragma once

#include <cstdint>
#include <string>

#include "qo_lib/packet.h"

// What the client and the login server say to each other. A command begins with its int16 id.

namespace c2l {
enum Id : int16_t {
    kQuickLogin = 1001,    // SQuickLogin
    kAccountLogin = 1002,  // SAccountLogin
    kSdkLogin = 1004,      // SSdkLogin
    kRegister = 1005,      // SRegistration
};
}

namespace l2c {
enum Id : int16_t {
    kLoginRet = 1001,     // SLoginAnswer
    kRedirect = 1004,     // SRedirect
    kRegisterRet = 1005,  // byte ELoginResult
};
}

// A server may refuse with other numbers too.
enum ELoginResult : uint8_t {
    ELR_OK = 0,
    ELR_SERIAL_INEXISTENT = 6,
    ELR_SERIAL_WRONG = 7,
    ELR_USER_NAME_INEXISTENT = 11,
    ELR_USER_PASSWORD_WRONG = 12,
    ELR_BARRED = 14,
    ELR_USER_NAME_ERROR = 16,
    ELR_USER_NAME_EXIST = 17,
};

struct SServerChoice {
    int16_t serverId = 0;
    uint16_t areaId = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SServerChoice& choice) {
    return packet << choice.serverId << choice.areaId;
}

// With an empty account it asks for a new one.
struct SQuickLogin {
    uint8_t flag = 0;
    std::string account;
    std::string serial;
    SServerChoice server;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SQuickLogin& login) {
    return packet << login.flag << login.account << login.serial << login.server;
}

struct SAccountLogin {
    std::string account;
    std::string digest;  // the password's MD5 as 32 hexadecimal digits
    SServerChoice server;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SAccountLogin& login) {
    return packet << login.account << login.digest << login.server;
}

struct SSdkLogin {
    std::string seed;
    std::string channelId;
    std::string userId;
    SServerChoice server;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SSdkLogin& login) {
    return packet << login.seed << login.channelId << login.userId << login.server;
}

struct SRegistration {
    enum Purpose : uint8_t { kCreate = 0, kCheck = 1 };  // a new account, or the password of one that exists

    std::string account;
    std::string digest;
    uint8_t purpose = kCreate;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SRegistration& registration) {
    return packet << registration.account << registration.digest << registration.purpose;
}

// Which fields travel depends on the result and on the kind.
struct SLoginAnswer {
    enum Kind : uint8_t { kPlain = 0, kWithSerial = 1, kWithAccount = 2 };

    uint8_t result = ELR_OK;

    int16_t serverId = 0;
    int32_t reserved = 0;
    uint8_t kind = kPlain;
    std::string account;
    std::string serial;
    std::string alias;

    uint32_t barredUntil = 0;
    std::string barReason;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SLoginAnswer& answer) {
    packet << answer.result;
    if (answer.result == ELR_BARRED) return packet << answer.barredUntil << answer.barReason;
    if (answer.result != ELR_OK) return packet;

    packet << answer.serverId << answer.reserved << answer.kind;
    if (answer.kind == SLoginAnswer::kWithSerial) packet << answer.account << answer.serial << answer.alias;
    if (answer.kind == SLoginAnswer::kWithAccount) packet << answer.account;
    return packet;
}

// What the login server gives the client to show to the game server.
struct SGameTicket {
    int32_t first = 0;  // the two mean nothing to the client
    int32_t second = 0;
    uint64_t loginId = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SGameTicket& ticket) {
    return packet << ticket.first << ticket.second << ticket.loginId;
}

struct SServerAddress {
    std::string host;
    uint16_t port = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SServerAddress& address) {
    return packet << address.host << address.port;
}

struct SRedirect {
    SGameTicket ticket;
    SServerAddress server;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SRedirect& redirect) {
    return packet << redirect.ticket << redirect.server;
}
