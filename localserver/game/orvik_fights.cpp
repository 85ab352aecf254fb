// The arena's fights. Teams without opponents meet stand-ins, and a player alone meets a hero without a player.

#include <algorithm>
#include <utility>

#include "common/battle/fighters.h"
#include "common/data/resources.h"
#include "common/model/arithmetic.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/orvik/orvik_score.h"
#include "common/systems/shop/cost_type.h"
#include "common/world/game_host.h"
#include "localserver/fights/fights.h"
#include "localserver/game/orvik.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

// Pairs starting teams, puts them on an arena map and follows their fights to the end. FindRivals
// picks an opponent, BeginFight moves members and guests out of their waiting rooms into a new
// entry of m_fights, and TellState releases, stops and pays the fighters as the fight room changes
// its state. TickFights advances the fights and removes those that are closed or have no players
// left. Once BeginFight has a map, the rooms given to it are erased, so callers must not touch
// them afterwards.
constexpr uint32_t kPatienceMs = 5000;  // for real rivals

// The score is added to the player's record, and the patches are paid as the currency kCostOrvik.
struct Gain {
    uint32_t score;
    int patches;
};
constexpr Gain kWin = {10, 30};
constexpr Gain kDefeat = {2, 10};

}  // namespace

// Takes the first other room, in the order of ids, that is starting and has as many seats. The
// numbers of members may differ: two members in a room for three can meet a full team.
void Orvik::FindRivals(Room& room) {
    for (auto& [id, other] : m_rooms) {
        const OrvikWaitRoom& seats = *other.seats;
        if (&other == &room || !seats.isStarting || seats.seatCount != room.seats->seatCount) continue;
        // BeginFight erases both rooms from m_rooms, so the loop must not go on.
        return BeginFight(room, &other);
    }
    // waitedMs was set to 0 when the room began to start, so the patience counts from then.
    if (room.waitedMs >= kPatienceMs) BeginFight(room, nullptr);
}

void Orvik::BeginFight(Room& left, Room* right) {
    CMap* map = GetRealm().features.Get<Fights>().Open(static_cast<uint32_t>(GetSpecialSetting("orvik", "mapid")),
                                                       kMapOrvikArena, CGsOrvikMgr::GetFightLength());
    // Without a map the room stays as it is, and its owner can start again.
    if (!map) return left.seats->SetStarting(false);

    Fight& fight = m_fights.emplace_back();
    fight.room = std::make_shared<OrvikFightRoom>(CGsOrvikMgr::GetFightLength());
    fight.map = map;
    // Counted before AddTeam, which empties the seats.
    const int size = left.seats->CountMembers();
    AddTeam(left, kOwnSide, fight);
    if (right) {
        AddTeam(*right, kEnemySide, fight);
    } else if (left.seats->seatCount > 1) {
        AddStandIns(size, fight);
    }
    if (right) Close(*right);
    Close(left);

    const std::vector<int> heroes = CGsOrvikMgr::GetSystemHeroes();
    const int npcId = heroes[RandomNumber(0, static_cast<int>(heroes.size()) - 1)];
    const CGsOrvikMgr& rules = *OrvikSystem_Shared();
    fight.room->EnterFight(*map, rules.GetLeftStations(), rules.GetRightStations(),
                           {static_cast<uint32_t>(npcId), m_names.GetRandomName()});
    StopFighters(*map);  // until all can fight
    // Each player is sent the room first, then joins the map, and then is sent the state. The
    // fighters stand still until TellState hears of kOrvikRuns.
    ForEachPlayer(*fight.room, [&](Player& player, int8_t) {
        player.Send(s2c_orvik::kFightRoomInfo, *fight.room);
        GetRealm().features.Get<Fights>().Join(player, *map);
        player.Send(s2c_orvik::kFightRoomState, static_cast<EOrvikFightState>(fight.room->GetState()));
    });
}

void Orvik::AddTeam(Room& team, int8_t side, Fight& fight) {
    // The seats are taken out of the room, and those without a player who can be found are passed
    // over. Guests follow in the second loop.
    for (const OrvikWaitRoloInfo& seat : std::exchange(team.seats->seats, {})) {
        Player* player = seat.IsEmpty() ? nullptr : GetRealm().players.FindByRole(seat.userId);
        if (!player) continue;
        // The free fight is used up at the beginning, so leaving early does not give it back.
        --player->user->orvik.freeFights;
        Count(*player, Deed::kPvpFight, 0, 1);
        AddFighter(*player->user, side, nullptr, fight);
    }
    for (Guest& guest : team.guests) {
        if (!guest.user) continue;
        AddFighter(*guest.user, side, "clever", fight);
        // In the fight's list the guest still counts as busy for IsBusy, although the room is
        // about to be erased.
        fight.guests.push_back(std::move(guest));
    }
}

void Orvik::AddFighter(CGameUser& user, int8_t side, const char* ai, Fight& fight) {
    // From here on RoomOf finds no room for this user.
    user.orvik.waitRoom.reset();
    user.SetServerFightHero(user.GetHeroes().GetHero(user.orvik.heroSlot));
    fight.room->AddFighter(user, side, ai);
}

// The stand-ins with levels nearest to the team's.
void Orvik::AddStandIns(int count, Fight& fight) {
    const int level = fight.room->averageLevel;
    std::vector<RoleSummary> rivals = GetRealm().standIns.All();
    // This also drops the guests who have just joined the left team, so nobody meets himself.
    rivals.erase(std::remove_if(rivals.begin(), rivals.end(), [this](const auto& role) { return IsBusy(role.id); }),
                 rivals.end());
    std::stable_sort(rivals.begin(), rivals.end(), [level](const RoleSummary& a, const RoleSummary& b) {
        return std::abs(a.level - level) < std::abs(b.level - level);
    });
    for (int i = 0; i < std::min(count, static_cast<int>(rivals.size())); ++i) {
        Guest& guest = fight.guests.emplace_back(Guest{rivals[i].id, 0, CallStandIn(rivals[i].id)});
        if (guest.user) AddFighter(*guest.user, kEnemySide, "clever", fight);
    }
}

template <class Visit>
void Orvik::ForEachPlayer(const OrvikFightRoom& room, Visit visit) {
    for (const int8_t side : {kOwnSide, kEnemySide}) {
        for (const OrvikFightRoom::Station& station : OrvikFightRoom::Side(room.GetSide(side))) {
            Player* player = station.user ? GetRealm().players.FindByRole(station.user->GetDbId()) : nullptr;
            // A player who now has another user object than the one at the station is not visited.
            if (player && player->user == station.user) visit(*player, side);
        }
    }
}

Orvik::Fight* Orvik::FightOf(const OrvikFightRoom* room) {
    const auto found =
        std::find_if(m_fights.begin(), m_fights.end(), [room](const Fight& fight) { return fight.room.get() == room; });
    return room && found != m_fights.end() ? &*found : nullptr;
}

void Orvik::HearOfDeath(const CGameCreature& creature) {
    for (const Fight& fight : m_fights) {
        if (fight.map == creature.GetMap()) return fight.room->CreatureDead(creature);
    }
}

// At the end the winner is sent first, because the client shows the result when the state arrives.
void Orvik::TellState(OrvikFightRoom& room, int32_t state) {
    const Fight* fight = FightOf(&room);
    if (!fight) return;
    const bool isEnd = state == kOrvikDecided || state == kOrvikTimeUp;
    if (state == kOrvikRuns) StartFighters(*fight->map);
    if (isEnd) StopFighters(*fight->map);
    ForEachPlayer(room, [&](Player& player, int8_t side) {
        if (isEnd) {
            // If the winner is neither side, both sides are paid as for a defeat.
            Pay(player, room.winner == static_cast<uint8_t>(side));
            player.Send(s2c_orvik::kFightRoomInfo, room);
        }
        player.Send(s2c_orvik::kFightRoomState, static_cast<EOrvikFightState>(state));
    });
}

void Orvik::Pay(Player& player, bool hasWon) {
    const Gain& gain = hasWon ? kWin : kDefeat;
    CGameUser& user = *player.user;
    SOrvikScore& record = Made(user.orvik.scoreRecord);
    record.scores += gain.score;
    record.time = GetServerTime();
    user.orvik.score = record.scores;
    user.AddCurrency(kCostOrvik, gain.patches);
}

Reply Orvik::LeaveFight(Player& player) {
    // This copy keeps the room alive while the user lets go of it.
    const std::shared_ptr<OrvikFightRoom> room = player.user->orvik.fightRoom;
    // Without a running fight nothing happens, so OnLinkLost can call this for anybody.
    if (!FightOf(room.get())) return Reply::None();
    room->LeaveFight(*player.user);
    GetRealm().features.Get<Fights>().Leave(player);
    player.user->SetServerFightHero(nullptr);
    CallPlayer(player);
    return Reply::None();
}

// Stand-ins leave with the last player.
void Orvik::TickFights(uint32_t elapsedMs) {
    for (auto fight = m_fights.begin(); fight != m_fights.end();) {
        fight->room->Tick(elapsedMs);
        bool hasPlayers = false;
        ForEachPlayer(*fight->room, [&](Player& player, int8_t) {
            hasPlayers = true;
            if (fight->room->IsClosed()) LeaveFight(player);
        });
        // A closed fight ends even though players were found, since they have just been sent out
        // by LeaveFight.
        if (hasPlayers && !fight->room->IsClosed()) {
            ++fight;
            continue;
        }
        // Erasing the fight destroys its guests, so the room and the map are cleared first.
        fight->room->LeaveFight();
        GetRealm().features.Get<Fights>().Close(*fight->map);
        fight = m_fights.erase(fight);
    }
}

}  // namespace localserver
