#pragma once

#include <cstdint>

#include "common/systems/mail/mail.h"
#include "common/world/message.h"

// The messages of the game system "mail". A mail is named by its id.

inline constexpr char kMailSystemName[] = "mail";

enum EMailChange : int32_t { kMailAdded = 1, kMailDeleted = 2, kMailReplaced = 3 };

struct SMailTake {
    enum EKind : uint8_t { kOneItem = 1, kAll = 10 };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << mailId << kind;
        if (kind == kOneItem) packet << itemKey;
        return !packet.IsError();
    }

    uint64_t mailId = 0;
    EKind kind = kAll;
    uint32_t itemKey = 0;
};

namespace s2c_mail {
template <class... Fields>
using Message = SystemMessage<kMailSystemName, Fields...>;

constexpr Message<SUserMail> kBox{2401};  // replaces all that the client has
constexpr Message<EMailChange, SMail> kChanged{2402};
constexpr Message<int32_t> kSent{2403};             // result
constexpr Message<uint64_t, uint32_t> kRead{2404};  // mail, its new limit time
constexpr Message<> kOneKeyDeleted{2405};           // the new box has come before it
}  // namespace s2c_mail

namespace c2s_mail {
template <class... Fields>
using Request = SystemRequest<kMailSystemName, Fields...>;

constexpr Request<uint64_t> kDelete{2402};  // mail
constexpr Request<uint64_t> kRead{2403};    // mail
constexpr Request<SMailTake> kTake{2404};
constexpr Request<> kOneKeyDelete{2405, s2c_mail::kOneKeyDeleted};
}  // namespace c2s_mail
