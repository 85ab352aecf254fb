#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "common/model/map/map.h"
#include "localserver/realm/feature.h"

namespace localserver {

class Teller;

// The fights between players, which these servers run by the shared rules. A mode's room says who fights and who has
// won; this shows the map to the players and tells them whatever happens on it. Those in the arena steer: see Steering.
//
//     Fights& fights = GetRealm().features.Get<Fights>();
//     CMap* map = fights.Open(mapId, kMapPveOrvik, lengthMs);
//     room.EnterFight(*map);         // the rules place the fighters
//     player.Send(...);              // what the mode's client needs to know of the room
//     fights.Join(player, *map);     // his client shows it
//     player.Send(...);              // its state: the fight begins
//     ...
//     room.LeaveFight(*player.user);
//     fights.Leave(player);          // back to the city
//     fights.Close(*map);            // once nobody is left
class Fights : public Feature {
public:
    Fights();
    ~Fights() override;

    CMap* Open(uint32_t mapId, EMapType type, int32_t lengthMs);  // null for an unknown map
    void Close(CMap& map);

    // With his GetServerFightHero() on it. What his client still thinks of his heroes from earlier goes.
    void Join(Player& player, CMap& map);
    // The map goes from his client, and the whole user follows, since the fight has changed his heroes there. Nothing
    // for a player who has joined none.
    void Leave(Player& player);
    bool HasJoined(const Player& player) const { return FindMap(player) != nullptr; }

    // Also on his way into a fight: in a team's room, or on the other server for a duel.
    bool IsEngaged(const Player& player) const;

    Teller& GetTeller() { return *m_teller; }
    bool AreAny() const { return !m_watchers.empty(); }  // then the rules go in small steps

private:
    friend class Teller;

    bool Start() override;

    CMap* FindMap(const Player& player) const;
    std::vector<Player*> FindWatchers(const CMap* map) const;  // those who can be told something now

    std::map<uint32_t, std::vector<uint64_t>> m_watchers;  // their role ids, by the map's instance
    std::unique_ptr<Teller> m_teller;
};

}  // namespace localserver
