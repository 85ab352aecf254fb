#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "common/world/game_system.h"
#include "localserver/areas.h"
#include "localserver/net/link.h"

class CGameUser;

namespace localserver {

struct Account;
struct Realm;

// The client's game systems by name, with their indexes on the wire.
using SystemIndexes = std::map<std::string, int16_t, std::less<>>;

// One login at a game server, from its queue to its end. It outlasts lost connections.
struct Player {
    enum Phase { kQueueing, kNaming, kPlaying };

    Player(Realm& itsRealm, const Account& owner, const Area& chosen, const SystemIndexes& indexes);

    bool IsConnected() const { return link->IsOpen() && !switchKey; }
    bool IsInChat() const { return chat.link && chat.link->IsOpen(); }

    // Sends a message of a game system, unless the client has no such system.
    template <class... Fields>
    void Send(std::string_view system, int16_t id, const Fields&... fields) {
        if (!systems.count(system)) return;
        QoPacket message = Begin(system, id);
        Send(WriteFields(message, fields...));
    }
    // The same in two steps, for a payload that writes itself.
    QoPacket Begin(std::string_view system, int16_t id) const;
    void Send(const QoPacket& message);

    void SendBytes(std::string bytes);  // they wait while he is not connected
    void SendWaiting();
    void Record(const QoPacket& packet);

    Realm& realm;
    const Account& account;
    const Area& area;
    const uint64_t roleId;
    const SystemIndexes& systems;

    Phase phase = kQueueing;
    CGameUser* user = nullptr;  // while he plays; the world owns it, and only the end of the login destroys it
    int queuePlace = 0;

    std::shared_ptr<Link> link;  // the latest
    uint32_t lastConnected = 0;  // in server time
    uint64_t loginId = 0;        // these two let him come back
    uint32_t token = 0;
    std::optional<int32_t> switchKey;  // on his way to the other game server
    bool away = false;

    std::deque<std::string> waiting;
    std::deque<std::string> received;

    struct Chat {
        std::shared_ptr<Link> link;
        uint8_t openChannel = 0;
        std::map<uint8_t, uint32_t> lastMessageIds;  // the newest that he has, by channel
    } chat;
};

}  // namespace localserver
