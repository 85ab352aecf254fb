#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "common/world/game_system.h"
#include "localserver/areas.h"
#include "localserver/net/link.h"
#include "localserver/realm/reply.h"

class CGameUser;

namespace localserver {

struct Account;
struct Realm;

// The client's game systems by name, with their indexes on the wire.
using SystemIndexes = std::map<std::string, int16_t, std::less<>>;

// One login at a game server, from its queue to its end. It outlasts lost connections.
struct Player {
    enum Phase { kQueueing, kNaming, kEntering, kPlaying };

    Player(Realm& itsRealm, const Account& owner, const Area& chosen, const SystemIndexes& indexes);

    bool IsConnected() const { return link->IsOpen() && !switchKey; }
    bool IsInChat() const { return chat.link && chat.link->IsOpen(); }

    // Sends a message of a game system, unless the client doesn't have that system. It waits while the player is gone.
    template <const char* kSystem, class... Fields, class... Given>
    void Send(const SystemMessage<kSystem, Fields...>& message, const Given&... given) {
        Send(Reply(message, given...));
    }
    void Send(const Reply& reply);
    void Show(const Reply& reply);  // of a running fight: nothing of it is ever stored, so it leaves without a save
    void SendWholeUser();           // after a change that no relay reports

    // What a feature keeps for this login alone, such as an open fight. The first call makes it.
    template <class T>
    T& State() {
        static const char kKey = 0;  // two features may each have a type of that name
        std::shared_ptr<void>& state = states[&kKey];
        if (!state) state = std::make_shared<T>();
        return *static_cast<T*>(state.get());
    }

    uint32_t ChallengeEndTime() const;  // when the time-limited challenge ends; it begins when the role is created

    // The rest of the functions is for the servers themselves.
    std::optional<std::string> CommandOf(const Reply& reply) const;
    void SendBytes(std::string bytes);
    void SendWaiting();
    void Record(const QoPacket& packet);

    Realm& realm;
    const Account& account;
    const Area& area;
    const uint64_t roleId;
    const SystemIndexes& systems;

    Phase phase = kQueueing;
    // while the player is in the game; the world owns it, and only the end of the login destroys it
    CGameUser* user = nullptr;
    int queuePlace = 0;
    uint32_t day = 0;  // the last of which the features have heard
    std::map<const void*, std::shared_ptr<void>> states;

    std::shared_ptr<Link> link;  // the latest
    uint32_t lastConnected = 0;  // in server time
    uint64_t loginId = 0;        // these two let the player come back
    uint32_t token = 0;
    std::optional<int32_t> switchKey;  // on the way to the other game server
    bool away = false;
    bool linkLost = false;  // and the features know it

    std::deque<std::string> waiting;
    std::deque<std::string> received;

    struct Chat {
        std::shared_ptr<Link> link;
        uint8_t openChannel = 0;
        uint32_t lastSpoke = 0;                      // in server time
        std::map<uint8_t, uint32_t> lastMessageIds;  // the newest ones that the player has, by channel
    } chat;
};

}  // namespace localserver
