#pragma once

#include <cstdint>
#include <string>

#include "common/world/message.h"

// The messages between the client and the login server.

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

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << serverId << areaId).IsError(); }
};

// With an empty account it asks for a new one.
struct SQuickLogin {
    uint8_t flag = 0;
    std::string account;
    std::string serial;
    SServerChoice server;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << flag << account << serial << server).IsError(); }
};

struct SAccountLogin {
    std::string account;
    std::string digest;  // the password's MD5 as 32 hexadecimal digits
    SServerChoice server;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << account << digest << server).IsError(); }
};

struct SSdkLogin {
    std::string seed;
    std::string channelId;
    std::string userId;
    SServerChoice server;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << seed << channelId << userId << server).IsError(); }
};

struct SRegistration {
    enum Purpose : uint8_t { kCreate = 0, kCheck = 1 };  // a new account, or the password of one that exists

    std::string account;
    std::string digest;
    Purpose purpose = kCreate;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << account << digest << purpose).IsError(); }
};

// Which fields travel depends on the result and on the kind.
struct SLoginAnswer {
    enum Kind : uint8_t { kPlain = 0, kWithSerial = 1, kWithAccount = 2 };

    uint8_t result = ELR_OK;  // an ELoginResult

    int16_t serverId = 0;
    int32_t reserved = 0;
    Kind kind = kPlain;
    std::string account;
    std::string serial;
    std::string alias;

    uint32_t barredUntil = 0;
    std::string barReason;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << result;
        if (result == ELR_BARRED) packet << barredUntil << barReason;
        if (result != ELR_OK) return !packet.IsError();

        packet << serverId << reserved << kind;
        if (kind == kWithSerial) packet << account << serial << alias;
        if (kind == kWithAccount) packet << account;
        return !packet.IsError();
    }
};

// What the login server gives the client to show to the game server.
struct SGameTicket {
    int32_t first = 0;  // the two mean nothing to the client
    int32_t second = 0;
    uint64_t loginId = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << first << second << loginId).IsError(); }
};

struct SServerAddress {
    std::string host;
    uint16_t port = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << host << port).IsError(); }
};

struct SRedirect {
    SGameTicket ticket;
    SServerAddress server;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << ticket << server).IsError(); }
};

namespace l2c {
constexpr Message<SLoginAnswer> kLoginRet{1001};
constexpr Message<SRedirect> kRedirect{1004};
constexpr Message<uint8_t> kRegisterRet{1005};  // ELoginResult
}  // namespace l2c

namespace c2l {
constexpr Message<SQuickLogin> kQuickLogin{1001};
constexpr Message<SAccountLogin> kAccountLogin{1002};
constexpr Message<SSdkLogin> kSdkLogin{1004};
constexpr Message<SRegistration> kRegister{1005};
}  // namespace c2l
