#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "common/battle/release/game_target.h"
#include "common/model/map/map.h"
#include "localserver/realm/feature.h"

class CGameNpc;

namespace localserver {

class Teller;

// The fights between players, which these servers run by the shared rules. A mode's room says who fights and who has
// won; this shows the map to the players, tells them whatever happens on it, and lets those in the arena steer.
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

    bool AreAny() const { return !m_watchers.empty(); }  // then the rules go in small steps

private:
    friend class Teller;

    bool Start() override;

    // What the player at a client makes his hero do.
    Reply Walk(Player& player, int8_t direction, uint8_t actionId);
    Reply WalkTo(Player& player, int16_t x);
    Reply Pose(Player& player, const std::string& pose, bool loop, uint8_t actionId);
    Reply Stand(Player& player, uint8_t actionId);
    Reply UseSkill(Player& player, uint16_t skillId, uint8_t actionId, SGameTarget target);
    static CGameNpc* FindSteered(const Player& player);    // null while he may steer nobody
    static bool IsSteered(const CGameCreature& creature);  // by a player, and not by an AI

    CMap* FindMap(const Player& player) const;
    std::vector<Player*> FindWatchers(const CMap* map) const;  // those who can be told something now

    std::map<uint32_t, std::vector<uint64_t>> m_watchers;  // their role ids, by the map's instance
    std::unique_ptr<Teller> m_teller;
};

}  // namespace localserver
