#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "common/model/map/map.h"
#include "localserver/realm/feature.h"

namespace localserver {

class Teller;

// The fights between players, which these servers run by the shared rules. A mode's room decides who fights and who has
// won. This class shows the map to the players and reports everything that happens on it. For the arena see Steering.
//
//     Fights& fights = GetRealm().features.Get<Fights>();
//     CMap* map = fights.Open(mapId, kMapPveOrvik, lengthMs);
//     room.EnterFight(*map);         // the rules place the fighters
//     player.Send(...);              // what the mode's client needs to know about the room
//     fights.Join(player, *map);     // the player's client shows it
//     player.Send(...);              // its state: the fight begins
//     ...
//     room.LeaveFight(*player.user);
//     fights.Leave(player);          // back to the city
//     fights.Close(*map);            // when nobody is left
class Fights : public Feature {
public:
    Fights();
    ~Fights() override;

    CMap* Open(uint32_t mapId, EMapType type, int32_t lengthMs);  // null for an unknown map
    void Close(CMap& map);

    // The map must contain the player's GetServerFightHero(). The client drops its older knowledge about the player's
    // heroes.
    void Join(Player& player, CMap& map);
    // Removes the map from the client, and sends the whole user, because the fight has changed the player's heroes
    // there. Does nothing for a player who hasn't joined a fight.
    void Leave(Player& player);
    bool HasJoined(const Player& player) const { return FindMap(player) != nullptr; }

    // Also true on the way into a fight: in a team's room, or on the other server for a duel.
    bool IsEngaged(const Player& player) const;

    Teller& GetTeller() { return *m_teller; }
    bool AreAny() const { return !m_watchers.empty(); }  // then the rules go in small steps

private:
    friend class Teller;

    bool Start() override;

    CMap* FindMap(const Player& player) const;
    std::vector<Player*> FindWatchers(const CMap* map) const;  // the players that can receive something now

    std::map<uint32_t, std::vector<uint64_t>> m_watchers;  // their role ids, by the map's instance
    std::unique_ptr<Teller> m_teller;
};

}  // namespace localserver
