#pragma once

#include <cstdint>

#include "common/world/wire.h"

// The commands of the game system "mail".

constexpr char kMailSystemName[] = "mail";

namespace c2s_mail {
enum Id : int16_t {
    kDelete = 2402,  // uint64 mail id; nothing is awaited for this and the next two
    kRead = 2403,    // uint64 mail id
    kTake = 2404,    // SMailTake
    kOneKeyDelete = 2405,
};
constexpr const char* SystemOf(Id) {
    return kMailSystemName;
}
}  // namespace c2s_mail

namespace s2c_mail {
enum Id : int16_t {
    kBox = 2401,      // SUserMail: all mails
    kChanged = 2402,  // int32 EMailChange, SMail
    kSent = 2403,     // int32 result
    kRead = 2404,     // uint64 mail id, uint32 its new limit time
    kOneKeyDeleted = 2405,
};
constexpr const char* SystemOf(Id) {
    return kMailSystemName;
}
}  // namespace s2c_mail

enum EMailChange : int32_t { kMailAdded = 1, kMailDeleted = 2, kMailReplaced = 3 };

struct SMailTake {
    enum EKind : uint8_t { kOneItem = 1, kAll = 10 };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << mailId << kind;
        if (kind == kOneItem) packet << itemKey;
        return !packet.IsError();
    }

    uint64_t mailId = 0;
    uint8_t kind = kAll;
    uint32_t itemKey = 0;
};
