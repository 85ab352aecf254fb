#pragma once

#include <cstdint>
#include <string>

#include "common/protocol/sync.h"
#include "common/world/message.h"

// The messages of the game system "misc": the small features of a player's account.

inline constexpr char kMiscSystemName[] = "misc";

enum EHeadKind : uint8_t {
    kHeroHead = 0,     // its id is the npc id of one of the player's heroes
    kSpecialHead = 1,  // a row of headtable.csv; so is every other kind
};

struct SHeadChoice {
    EHeadKind kind = kHeroHead;
    uint32_t headId = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << kind << headId).IsError(); }
};

// The player's name after a request to change it. A refusal contains the current one.
struct SNameChange {
    bool wasRenamed = false;  // before this request. It does not travel: both ends know it
    uint8_t renamed = 1;
    std::string name;
    uint32_t renames = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        if (!wasRenamed) packet << renamed;
        return !(packet << name << renames).IsError();
    }
};

using SNewName = Form<&SNameChange::Serialize>;

struct SChatServerInfo {
    std::string host;
    int32_t port = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << host << port).IsError(); }
};

namespace s2c_misc {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SNewName> kChangeName{102};
constexpr Message<uint32_t> kChangeHead{103};  // head id
constexpr Message<EBuyBpResult> kBuyBpBack{105};
constexpr Message<SChatServerInfo> kChatServerInfo{110};
}  // namespace s2c_misc

namespace c2s_misc {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<std::string> kChangeName{101, s2c_misc::kChangeName, ERefusal::kByMessage};
constexpr Request<SHeadChoice> kChangeHead{103};
constexpr Request<> kBuyBp{105, s2c_misc::kBuyBpBack};
constexpr Request<> kBuySp{107, s2c_sync::kSkillPoints};
constexpr Request<std::string> kGmCommand{110};  // command, from a "-" on; the answer is a line in the system log
}  // namespace c2s_misc
