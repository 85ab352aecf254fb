#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "qo_lib/packet.h"

// What the client and the chat server say to each other. A packet holds one command and begins with its int16 id.

namespace c2chat {
enum Id : int16_t {
    kMessage = 101,        // SChatLine
    kChangeChannel = 102,  // SChannelChange
    kRegister = 103,       // SChatRegistration
    kGetInfo = 104,        // nothing
    kReceiveChat = 105,    // bool
    kPosition = 106,       // double latitude, double longitude
    kNearby = 107,         // uint16 lowest level of those who are sought
};
}

namespace chat2c {
enum Id : int16_t {
    kMessages = 101,  // SChatBatch
    kInit = 102,      // uint32 time at which the chat began
    kNearby = 103,    // byte count, then each SNearbyPlayer
};
}

enum EChatChannel : uint8_t { kChatNone = 0, kChatWorld = 1, kChatFamily = 2, kChatPrivate = 3, kChatCountry = 4 };

struct SChatLine {
    int16_t serverId = 0;
    uint8_t channel = kChatNone;
    std::string text;
    uint64_t targetId = 0;  // of a private line
    std::string targetName;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SChatLine& line) {
    return packet << line.serverId << line.channel << line.text << line.targetId << line.targetName;
}

struct SChannelChange {
    int16_t serverId = 0;
    uint8_t channel = kChatNone;
    uint32_t lastMessageId = 0;  // the newest that the client has of that channel
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SChannelChange& change) {
    return packet << change.serverId << change.channel << change.lastMessageId;
}

struct SChatRegistration {
    int16_t serverId = 0;
    uint64_t userId = 0;
    std::string name;
    uint16_t level = 0;
    uint64_t familyId = 0;
    std::string familyName;
    uint32_t head = 0;
    uint8_t camp = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SChatRegistration& player) {
    packet << player.serverId << player.userId << player.name << player.level;
    return packet << player.familyId << player.familyName << player.head << player.camp;
}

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
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SChatMsgInfo& message) {
    packet << message.senderName << message.senderId << message.senderLevel << message.time << message.text;
    return packet << message.valueA << message.valueB << message.head << message.familyName;
}

struct SChatBatch {
    uint8_t channel = kChatNone;
    uint32_t lastMessageId = 0;
    std::vector<SChatMsgInfo> messages;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SChatBatch& batch) {
    return packet << batch.channel << batch.lastMessageId << batch.messages;
}

struct SNearbyPlayer {
    int16_t serverId = 0;
    uint64_t userId = 0;
    std::string name;
    uint32_t head = 0;
    double latitude = 0;
    double longitude = 0;
    int16_t level = 0;
};

inline qo_lib::QoPacket& operator<<(qo_lib::QoPacket& packet, SNearbyPlayer& player) {
    packet << player.serverId << player.userId << player.name << player.head;
    return packet << player.latitude << player.longitude << player.level;
}
