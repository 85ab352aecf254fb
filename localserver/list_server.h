#pragma once

#include "localserver/realm/realm.h"

namespace localserver {

// Sends the areas and the channel's offers, and confirms logins through the channel.
class ListServer : public FramedServer {
public:
    explicit ListServer(Realm& realm) : FramedServer(realm.faults, false), m_realm(realm) {}

private:
    void OnPacket(Link& link, QoPacket& in) override;
    bool OnAreas(Link& link, QoPacket& in);
    bool OnRecharge(Link& link, QoPacket& in);
    bool OnSdkCheck(Link& link, QoPacket& in);

    Realm& m_realm;
};

}  // namespace localserver
