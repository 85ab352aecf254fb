#pragma once

#include "localserver/realm/realm.h"

namespace localserver {

// Sends the areas and the channel's offers, and confirms logins through the channel.
class ListServer : public FramedServer {
public:
    explicit ListServer(Realm& realm) : FramedServer(realm.faults, false), m_realm(realm) {}

private:
    void OnPacket(Link& link, QoPacket& in) override;
    bool OnAreas(Link& link, const SAreaRequest& request);
    bool OnRecharge(Link& link, const std::string& channelId);
    bool OnSdkCheck(Link& link, const std::string& sdkId, const std::string& userId, const std::string& sdkToken,
                    const std::string& appId, int32_t seed);

    Realm& m_realm;
};

}  // namespace localserver
