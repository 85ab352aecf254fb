#pragma once

#include <array>
#include <map>
#include <string>

#include "common/protocol/login_server.h"
#include "localserver/net/faults.h"
#include "localserver/net/framed_server.h"
#include "localserver/people/people.h"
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
//
// No command is sent before everything in memory has been stored in one transaction, except what a running fight
// shows. When storing fails, the commands are dropped, everybody is disconnected, and memory is reset to what the
// database contains.
struct Realm {
    explicit Realm(int passwordRounds);

    [[nodiscard]] Complaint Open(const Path& file);
    // Both may end players and create the features again, so no feature may call them.
    bool Commit();
    void EndTick();  // commits, unless nothing has arrived and nothing must be sent

    FramedServer& Get(Server server) const { return *servers[static_cast<size_t>(server)]; }
    SServerAddress AddressOf(Server server) const { return {kHost, Get(server).GetPort()}; }
    // The list server's word that an account is the channel's. Derived, so that no stranger's check has to be kept.
    std::string ChannelToken(const std::string& account) const { return Sign(channelKey, account); }

    std::array<FramedServer*, 5> servers{};
    Faults faults;
    Database database;
    Accounts accounts;
    Roles roles{database};
    StandIns standIns;
    People people{roles, standIns};
    Players players{*this};
    Features features{*this};
    const std::string channelKey = RandomHex(32);
    std::map<const Account*, Admission> admissions;

private:
    Complaint Load();
    Complaint Store();
    void Transmit();
    void TakeBack(const std::string& complaint);

    uint32_t m_lastStored = 0;
    std::string m_lastComplaint;  // a disk that stays full is named once
};

}  // namespace localserver
