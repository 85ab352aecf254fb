#pragma once

#include <list>

#include "common/protocol/game_server.h"
#include "localserver/realm/player.h"

namespace localserver {

struct Realm;

// Everybody who is logged in to either game server, in the order of their logins, and their way into the game and out.
//
// Admit, End and Tick may remove players, so don't keep pointers to players during these calls.
class Players {
public:
    explicit Players(Realm& realm) : m_realm(realm) {}

    std::list<Player>& All() { return m_players; }  // a player who is still on the way in has no user

    template <class Test>
    Player* Find(const Test& test) {
        const auto found = std::find_if(m_players.begin(), m_players.end(), test);
        return found == m_players.end() ? nullptr : &*found;
    }
    // These only find players who are in the game.
    Player* FindByRole(uint64_t roleId);
    Player* FindByName(const std::string& name);

    bool Switch(Player& player);  // to the other game server

    // The rest is only for the servers themselves. A feature that ended a player would free it while its own caller
    // still uses it.
    bool Init();  // reads the client's list of systems
    void Tick();

    // Ends the account's earlier login.
    void Admit(const Account& account, const Area& area, const SGameLogin& login, Link& link);
    void Enter(Player& player, bool newRole);
    void Resume(Player& player, Link& link, bool away);
    void CheckDay(Player& player);  // so that no request meets yesterday's counters
    void End(Player& player);
    void EndAll();
    void SetQueueLength(int length) { m_queueLength = length; }

private:
    void TellLinkLost(Player& player);
    void TellNewDay(Player& player);
    void MoveQueue();
    void AskForName(Player& player);

    Realm& m_realm;
    SystemIndexes m_systems;
    std::list<Player> m_players;
    int m_queueLength = 0;
};

}  // namespace localserver
