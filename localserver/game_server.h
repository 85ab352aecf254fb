#pragma once

#include "localserver/realm/realm.h"

namespace localserver {

// One of the two game servers: it identifies the player behind a link, and passes on the player's requests.
//
// Both have their players in the same world, so a switch only moves the connection.
class GameServer : public FramedServer {
public:
    GameServer(Realm& realm, Server self) : FramedServer(realm.faults, true), m_realm(realm), m_self(self) {}

private:
    void OnPacket(Link& link, QoPacket& in) override;
    bool OnLogin(Link& link, const SGameLogin& login);
    bool OnReconnect(Link& link, const SReconnect& request);
    bool OnJoinAcross(Link& link, const SJoinAcross& join);
    bool OnCreateRole(Link& link, const std::string& name);
    bool OnQuit(Link& link);
    bool OnSwitchEnded(Link& link, ESwitchEnd how);
    bool OnSystemMessage(Link& link, int16_t index, FreeFields&& message);
    bool Serve(Player& player, int16_t index, int16_t id, QoPacket& in);

    Player* PlayerOn(const Link& link) const;

    Realm& m_realm;
    const Server m_self;
};

}  // namespace localserver
