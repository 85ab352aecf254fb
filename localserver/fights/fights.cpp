/*
 * Keeps one record for each open fight, the role ids of the players who watch its map, and finds
 * from it who has joined a fight. Open creates the map with an empty record, Join shows the map to
 * a player and adds the player, Leave takes the player out again, and Close drops both record and
 * map. While the fight runs, the Teller looks up its receivers here through FindWatchers.
 */
#include "localserver/fights/fights.h"

#include <algorithm>
#include <utility>

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/map.h"
#include "common/systems/orvik/wait_room.h"
#include "localserver/fights/teller.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

const FeatureEntry g_fights("fights", Make<Fights>);

}  // namespace

// Both are defined here because deleting m_teller needs the complete Teller, which the header only
// declares.
Fights::Fights() = default;
Fights::~Fights() = default;

bool Fights::Start() {
    m_teller = std::make_unique<Teller>(*this);
    return true;
}

CMap* Fights::Open(uint32_t mapId, EMapType type, int32_t lengthMs) {
    CMap* map = MapSystem_Shared()->CreateMap(mapId);
    if (!map) return nullptr;
    map->type = type;
    map->clockMs = lengthMs + ClockLead(type);
    // The subscript alone creates the empty list, so AreAny() is true from here on, even before
    // somebody joins.
    m_watchers[map->GetInstanceId()];
    return map;
}

void Fights::Close(CMap& map) {
    // The record goes first: the instance id must be read while the map exists, and events raised
    // during the destruction then find no watchers.
    m_watchers.erase(map.GetInstanceId());
    MapSystem_Shared()->DestroyMap(&map);
}

CMap* Fights::FindMap(const Player& player) const {
    for (const auto& [mapId, roleIds] : m_watchers) {
        if (std::find(roleIds.begin(), roleIds.end(), player.roleId) != roleIds.end())
            return MapSystem_Shared()->FindMap(mapId);
    }
    return nullptr;
}

// Fights don't wait for a player who is gone.
std::vector<Player*> Fights::FindWatchers(const CMap* map) const {
    std::vector<Player*> players;
    // A null map ends like one that isn't open, with an empty list.
    const auto found = map ? m_watchers.find(map->GetInstanceId()) : m_watchers.end();
    if (found == m_watchers.end()) return players;
    for (const uint64_t roleId : found->second) {
        Player* player = GetRealm().players.FindByRole(roleId);
        if (player && player->IsConnected()) players.push_back(player);
    }
    return players;
}

void Fights::Join(Player& player, CMap& map) {
    const CGameNpc* hero = player.user->GetServerFightHero();
    if (!hero || hero->GetMap() != &map) return;
    SMapEntry entry;
    entry.mapId = static_cast<uint16_t>(map.GetMapId());
    entry.instanceId = map.GetInstanceId();
    entry.first = map.serverValues.first;
    entry.second = map.serverValues.second;
    entry.type = map.type;
    entry.clockMs = map.clockMs;
    entry.x = hero->GetPosX();
    entry.direction = static_cast<int8_t>(hero->direction.x);
    entry.side = static_cast<uint8_t>(hero->side);
    player.Send(s2c_map::kEnter, entry);
    m_teller->TellAll(player, map);
    // Added last, so that no report of the running fight reaches the client before it has the map
    // and the creatures on it.
    m_watchers[map.GetInstanceId()].push_back(player.roleId);
}

void Fights::Leave(Player& player) {
    const CMap* map = FindMap(player);
    if (!map) return;
    std::vector<uint64_t>& watchers = m_watchers[map->GetInstanceId()];
    watchers.erase(std::remove(watchers.begin(), watchers.end(), player.roleId), watchers.end());
    player.Send(s2c_map::kLeave);
    if (player.IsConnected()) player.SendWholeUser();  // otherwise it is sent when the player returns
}

bool Fights::IsEngaged(const Player& player) const {
    return player.away || player.switchKey || player.user->orvik.state != kOrvikAway || HasJoined(player);
}

}  // namespace localserver
