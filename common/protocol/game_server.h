#pragma once

#include <cstdint>
#include <string>

#include "common/protocol/login_server.h"
#include "common/protocol/user_record.h"
#include "common/world/game_system.h"
#include "common/world/world.h"

// The messages between the client and the game server, beside those of the game systems. A packet may hold several.

enum ESwitchEnd : uint8_t { kSwitchUnreachable = 1, kSwitchDropped = 2 };

struct SGameLogin {
    SGameTicket ticket;
    uint32_t token = 0;  // the client's secret for later reconnects

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << ticket << token).IsError(); }
};

// How many roles the account has. Without the byte it has none.
struct SRoleCount {
    uint8_t count = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsWritting() || packet.GetUnreadSize() > 0) packet << count;
        return !packet.IsError();
    }
};

// What follows the user when the player enters the game.
struct SWorldEntry {
    int32_t authority = 0;
    uint32_t serverTime = 0;
    bool firstFightDone = false;  // else the tutorial fight begins
    uint64_t locationRecordId = 0;
    bool newRole = false;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << authority << serverTime << firstFightDone;
        return !(packet << locationRecordId << newRole).IsError();
    }
};

// The player at the entry into the game. The receiver gets the user that its own world has, or else a new one. When the
// form is damaged, there may still be a user, which is incomplete.
struct SPlayerEntry {
    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsWritting()) {
            CGameWorld::WriteObject(*user, packet);
        } else {
            user = ObjectCast<CGameUser>(World()->ReadObject(packet, isNew, CGameUser::ClassRecord()));
        }
        if (!user) return false;
        if (!(packet << user->account.dbId << mode).IsError()) user->Serialize(packet, mode);
        return !(packet << entry).IsError();
    }

    CGameUser* user = nullptr;
    SWorldEntry entry;
    uint8_t mode = CGameUser::kFullForm;
    bool isNew = false;
};
using SSentPlayer = Form<&SPlayerEntry::Serialize>;

inline void SerializeTime(qo_lib::QoPacket& packet, uint32_t& time) {
    packet << time;
}
using STimeBehindRecord = Form<&SerializeTime>;

// The player at the return from a lost connection or a switch. Read the record first, and then the server time.
struct SPlayerReturn {
    uint32_t objId;  // the user's new one
    uint8_t mode;
    SUserRecord& record;
    STimeBehindRecord& serverTime;
};

struct SReconnect {
    uint64_t loginId = 0;
    uint32_t token = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << loginId << token).IsError(); }
};

struct SConnectAcross {
    int32_t key = 0;
    SServerAddress server;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << key << server).IsError(); }
};

struct SJoinAcross {
    int32_t areaId = 0;
    uint64_t userId = 0;
    int32_t key = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << areaId << userId << key).IsError(); }
};

namespace s2c {
constexpr Message<std::string> kCloseReason{1};
constexpr Message<int16_t, FreeFields> kToSystem{kGameSystemMessage};  // the system's index, its own message
constexpr Message<uint8_t> kLoginRet{2001};                            // a number without meaning
constexpr Message<SRoleCount> kRoleList{2002};
constexpr Message<uint8_t> kCreateRoleRet{2003};  // 0: created
constexpr Message<SSentPlayer> kEnterGame{2004};
constexpr Message<uint8_t> kReconnectRet{2005};  // 0: accepted
// the user's new object id, mode, record, server time
constexpr Message<uint32_t, uint8_t, SUserRecord, STimeBehindRecord> kEnterUpdate{2006};
constexpr Message<int32_t> kWaiting{2021};  // place in the queue, 0: no longer waiting
constexpr Message<SConnectAcross> kConnectAcross{2051};
constexpr Message<uint32_t> kKusoTime{2055};
}  // namespace s2c

namespace c2s {
constexpr Message<int16_t, FreeFields> kToSystem{kGameSystemMessage};  // the system's index, its own message
constexpr Message<SGameLogin> kLogin{2001};
constexpr Message<std::string> kCreateRole{2003};  // name
constexpr Message<> kQuit{2004};
constexpr Message<SReconnect> kReconnect{2006};
constexpr Message<ESwitchEnd> kSwitchEnded{2051};  // to the home server after the reconnect
constexpr Message<SJoinAcross> kJoinAcross{2052};  // to the server that was switched to
}  // namespace c2s
