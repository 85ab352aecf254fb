#pragma once

#include <array>
#include <map>
#include <string>

#include "common/protocol/login_server.h"
#include "localserver/game/players.h"
#include "localserver/net/faults.h"
#include "localserver/net/framed_server.h"
#include "localserver/store/accounts.h"
#include "localserver/store/roles.h"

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

    std::array<FramedServer*, 5> servers{};
    Faults faults;
    Accounts accounts;
    Roles roles;
    Players players{*this};
    std::map<std::string, std::string> channelTokens;  // by account, from the list server's check
    std::map<const Account*, Admission> admissions;
};

}  // namespace localserver
