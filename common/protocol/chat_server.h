#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/world/message.h"

// The messages between the client and the chat server. A packet holds one.

enum EChatChannel : uint8_t { kChatNone = 0, kChatWorld = 1, kChatFamily = 2, kChatPrivate = 3, kChatCountry = 4 };

struct SChatLine {
    int16_t serverId = 0;
    uint8_t channel = kChatNone;
    std::string text;
    uint64_t targetId = 0;  // of a private line
    std::string targetName;

    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << serverId << channel << text << targetId << targetName).IsError();
    }
};

struct SChannelChange {
    int16_t serverId = 0;
    uint8_t channel = kChatNone;
    uint32_t lastMessageId = 0;  // the newest that the client has of that channel

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << serverId << channel << lastMessageId).IsError(); }
};

struct SChatRegistration {
    int16_t serverId = 0;
    uint64_t userId = 0;
    std::string name;
    uint16_t level = 0;
    uint64_t familyId = 0;
    std::string familyName;
    uint32_t head = 0;
    uint8_t camp = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << serverId << userId << name << level;
        return !(packet << familyId << familyName << head << camp).IsError();
    }
};

struct SChatMsgInfo {
    std::string senderName;
    uint64_t senderId = 0;
    int16_t senderLevel = 0;
    uint32_t time = 0;  // seconds since 1970
    std::string text;
    uint32_t valueA = 0;  // the two are the server's own; the client only keeps them
    uint64_t valueB = 0;
    uint32_t head = 0;  // the npc whose portrait stands beside the message
    std::string familyName;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << senderName << senderId << senderLevel << time << text;
        return !(packet << valueA << valueB << head << familyName).IsError();
    }
};

struct SChatBatch {
    uint8_t channel = kChatNone;
    uint32_t lastMessageId = 0;
    std::vector<SChatMsgInfo> messages;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << channel << lastMessageId << messages).IsError(); }
};
using SSentBatch = Form<&SChatBatch::Serialize>;

struct SNearbyPlayer {
    int16_t serverId = 0;
    uint64_t userId = 0;
    std::string name;
    uint32_t head = 0;
    double latitude = 0;
    double longitude = 0;
    int16_t level = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << serverId << userId << name << head;
        return !(packet << latitude << longitude << level).IsError();
    }
};
using SNearbyPlayers = Rows<uint8_t, SNearbyPlayer>;
using SSentNeighbours = Form<&SNearbyPlayers::Serialize>;

// The client reads the two lists itself, and keeps what has arrived of a damaged one.
namespace chat2c {
constexpr Message<SSentBatch> kMessages{101};
constexpr Message<uint32_t> kInit{102};  // time at which the chat began
constexpr Message<SSentNeighbours> kNearby{103};
}  // namespace chat2c

namespace c2chat {
constexpr Message<SChatLine> kMessage{101};
constexpr Message<SChannelChange> kChangeChannel{102};
constexpr Message<SChatRegistration> kRegister{103};
constexpr Message<> kGetInfo{104};
constexpr Message<bool> kReceiveChat{105};
constexpr Message<double, double> kPosition{106};  // latitude, longitude
constexpr Message<uint16_t> kNearby{107};          // lowest level of those who are sought
}  // namespace c2chat
