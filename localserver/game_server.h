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
    bool OnLogin(Link& link, QoPacket& in);
    bool OnReconnect(Link& link, QoPacket& in);
    bool OnJoinAcross(Link& link, QoPacket& in);
    bool OnCreateRole(Link& link, QoPacket& in);
    bool OnQuit(Link& link, QoPacket& in);
    bool OnSwitchEnded(Link& link, QoPacket& in);
    bool OnSystemMessage(Link& link, QoPacket& in);

    Player* PlayerOn(const Link& link) const;

    Realm& m_realm;
    const Server m_self;
};

}  // namespace localserver
