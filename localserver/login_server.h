#pragma once

#include "localserver/realm/realm.h"

namespace localserver {

// Registers accounts, checks the three kinds of login, and sends the player on to the right game server.
class LoginServer : public FramedServer {
public:
    explicit LoginServer(Realm& realm) : FramedServer(realm.faults, false), m_realm(realm) {}

private:
    void OnPacket(Link& link, QoPacket& in) override;
    bool OnQuickLogin(Link& link, SQuickLogin login);
    bool OnAccountLogin(Link& link, const SAccountLogin& login);
    bool OnSdkLogin(Link& link, const SSdkLogin& login);
    bool OnRegister(Link& link, const SRegistration& request);

    uint8_t CheckPassword(const std::string& name, const std::string& digest) const;
    uint8_t CreateAccount(const std::string& name, const std::string& digest);
    void Conclude(Link& link, SLoginAnswer answer, const SServerChoice& choice);

    Realm& m_realm;
};

}  // namespace localserver
