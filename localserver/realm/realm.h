#pragma once

#include <array>
#include <map>
#include <string>

#include "common/protocol/login_server.h"
#include "localserver/net/faults.h"
#include "localserver/net/framed_server.h"
#include "localserver/people/stand_ins.h"
#include "localserver/realm/features.h"
#include "localserver/realm/players.h"
#include "localserver/store/accounts.h"
#include "localserver/store/roles.h"
#include "localserver/store/secrets.h"

namespace localserver {

// The login server's word that an account may enter one server, once.
struct Admission {
    SGameTicket ticket;
    const Area* area;
    uint32_t time;
};

// What the servers know together. It outlives them.
struct Realm {
    FramedServer& Get(Server server) const { return *servers[static_cast<size_t>(server)]; }
    SServerAddress AddressOf(Server server) const { return {kHost, Get(server).GetPort()}; }
    // The list server's word that an account is the channel's. Derived, so that no stranger's check has to be kept.
    std::string ChannelToken(const std::string& account) const { return Sign(channelKey, account); }

    std::array<FramedServer*, 5> servers{};
    Faults faults;
    Accounts accounts;
    Roles roles;
    StandIns standIns;
    Players players{*this};
    Features features{*this};
    const std::string channelKey = RandomHex(32);
    std::map<const Account*, Admission> admissions;
};

}  // namespace localserver
