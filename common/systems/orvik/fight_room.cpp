/*
 * Runs a fight between two sides of players, or of players against a system hero, from a short
 * preparation to the decision. AddFighter fills the sides and must come before EnterFight, which
 * puts the heroes on the map and calls in a system hero if the enemy side is empty. Deaths arrive
 * at CreatureDead, and the side that has nobody alive loses. Leaving counts as dying. A leaver's
 * station stays in its side with a null user, so later loops have to test for that.
 */
#include "common/systems/orvik/fight_room.h"

#include <algorithm>

#include "common/battle/fighters.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/orvik/wait_room.h"
#include "common/world/events.h"

qo_lib::QoEventDefine EV_OrvikFightRoomState("EV_OrvikFightRoomState", "pi");
qo_lib::QoEventDefine EV_EnterPVPRoom("EV_EnterPVPRoom", "pi");

namespace {

constexpr int32_t kPrepareMs = 1000;

}  // namespace

// The preparation is added to the length: 180000 ms make a timer of 181000, and Tick starts the
// fight once it is down to 180000.
OrvikFightRoom::OrvikFightRoom(int32_t lengthMs)
    : CFightRoom({kOrvikRuns, kOrvikDecided, kOrvikTimeUp, kOrvikClosed}, lengthMs + kPrepareMs, kOrvikPrepares),
      m_lengthMs(lengthMs) {
}

bool OrvikFightRoom::Serialize(qo_lib::QoPacket& packet) {
    return !(packet << averageLevel << winner << firstValue << secondValue).IsError();
}

void OrvikFightRoom::OnState() {
    Broadcast(EV_OrvikFightRoomState, this, int{GetState()});
}

void OrvikFightRoom::AddFighter(CGameUser& user, int8_t side, const char* ai) {
    const CGameNpc* hero = user.GetServerFightHero();
    if (!hero) return;
    m_sides[side].push_back({static_cast<uint16_t>(hero->GetNpcId()), true, hero->data.fury, &user, ai});
    // The average is taken anew over both sides with each fighter and rounded down: levels 30 and
    // 35 give 32. Every station still needs its user here, so fighters must be added before anyone
    // leaves.
    int sum = 0;
    int count = 0;
    for (const Side& fighters : m_sides) {
        for (const Station& station : fighters) sum += station.user->GetServerFightHero()->GetLevel();
        count += static_cast<int>(fighters.size());
    }
    averageLevel = static_cast<uint16_t>(sum / count);
}

void OrvikFightRoom::EnterFight(CMap& map, const Stations& left, const Stations& right, const SSystemHero& wanted) {
    const Side& own = m_sides[kOwnSide];
    const Side& others = m_sides[kEnemySide];
    const auto vipOf = [](const Side& side) { return side.empty() ? 0 : side[0].user->GetVipLevel(); };
    // VIP levels change the attack rate only when the own side has a single fighter. An empty
    // enemy side counts as VIP level 0.
    const bool isDuel = own.size() == 1;
    Enter(map, kOwnSide, left, isDuel ? GetVipAttackRate(vipOf(own), vipOf(others)) : 1);
    Enter(map, kEnemySide, right, isDuel ? GetVipAttackRate(vipOf(others), vipOf(own)) : 1);
    if (others.empty()) EnterSystemHero(map, right[0], wanted);
}

void OrvikFightRoom::Enter(CMap& map, int8_t side, const Stations& stations, float attackRate) {
    // The shorter of the two lists sets how many enter.
    for (size_t i = 0; i < std::min(m_sides[side].size(), stations.size()); ++i) {
        const Station& fighter = m_sides[side][i];
        const auto slot = static_cast<uint8_t>(i + 1);
        EnterArena(*fighter.user->GetServerFightHero(), map,
                   {side, stations[i], slot, averageLevel, attackRate, fighter.ai});
        fighter.user->orvik.state = kOrvikFights;
        // The user shares ownership of the room, which must therefore already be held by a
        // shared_ptr.
        fighter.user->orvik.fightRoom = shared_from_this();
        Broadcast(EV_EnterPVPRoom, fighter.user, 1);
    }
}

void OrvikFightRoom::EnterSystemHero(CMap& map, const qo_lib::QoVertex3& station, const SSystemHero& wanted) {
    if (m_sides[kOwnSide].empty()) return;
    const CGameNpc* rival = m_sides[kOwnSide].back().user->GetServerFightHero();
    CGameNpc* hero = HeroSystem_Shared()->CreateNpc(wanted.npcId);
    if (!hero) return;
    hero->name = wanted.name;
    hero->data.level = averageLevel;
    // The rival's stars and colour are copied, so that the system hero matches the player he
    // stands against.
    hero->data.starLevel = rival->data.starLevel;
    hero->data.colorLevel = rival->data.colorLevel;
    hero->CheckSkills();  // without training, so that a new player can win
    // Kept as an id, by which CreatureDead recognises him and CheckWiner finds him again.
    m_systemHeroId = hero->GetObjId();
    EnterArena(*hero, map, {kEnemySide, station, 1, averageLevel, 1, "npc"});
}

void OrvikFightRoom::Tick(uint32_t elapsedMs) {
    CFightRoom::Tick(elapsedMs);
    // The base class has to count down first. The test of the state keeps a decided room from
    // running again.
    if (GetState() == kOrvikPrepares && GetTimer() <= m_lengthMs) SetState(kOrvikRuns);
}

OrvikFightRoom::Station* OrvikFightRoom::FindStation(const CGameUser* user, int8_t& side) {
    // A null user is refused, as it would match the station of someone who has left. When nobody
    // is found, side is no valid index, so callers must test the pointer first.
    for (side = 0; user && side < 2; ++side) {
        for (Station& station : m_sides[side]) {
            if (station.user == user) return &station;
        }
    }
    return nullptr;
}

void OrvikFightRoom::CreatureDead(const CGameCreature& creature) {
    if (creature.GetObjId() == m_systemHeroId) return NpcDead();
    const CGameUser* user = creature.GetMaster();
    // Other creatures of the player may die without consequence; the fighting hero counts.
    if (user && user->GetServerFightHero() == &creature) PlayerDead(*user);
}

void OrvikFightRoom::PlayerDead(const CGameUser& user) {
    int8_t side = 0;
    Station* station = FindStation(&user, side);
    // The first decision stands, whoever dies afterwards.
    if (!station || IsDecided()) return;
    station->isAlive = false;
    const Side& fighters = m_sides[side];
    if (std::any_of(fighters.begin(), fighters.end(), [](const Station& other) { return other.isAlive; })) return;
    winner = static_cast<uint8_t>(1 - side);
    Decide();
}

void OrvikFightRoom::NpcDead() {
    // Cleared even after a decision, so that CheckWiner no longer looks for the dead hero.
    m_systemHeroId = 0;
    if (IsDecided()) return;
    winner = kOwnSide;
    Decide();
}

// Compares the sums of the remaining shares of hit points: 0.5 and 0.2 beat a single 0.6. Those
// who have left add nothing, and a tie leaves winner as it was.
void OrvikFightRoom::CheckWiner() {
    float shares[2] = {};
    for (int side = 0; side < 2; ++side) {
        for (const Station& station : m_sides[side]) {
            if (station.user) shares[side] += station.user->GetServerFightHero()->data.GetNowHpRate();
        }
    }
    if (const CGameNpc* hero = m_systemHeroId ? FindNpc(m_systemHeroId) : nullptr) {
        shares[kEnemySide] += hero->data.GetNowHpRate();
    }
    if (shares[kOwnSide] == shares[kEnemySide]) return;
    winner = shares[kOwnSide] > shares[kEnemySide] ? kOwnSide : kEnemySide;
}

void OrvikFightRoom::LeaveFight(CGameUser& user) {
    // Resetting the user's pointer below may drop the last other owner, and the room is still used
    // after that.
    const std::shared_ptr<OrvikFightRoom> self = shared_from_this();
    // Must come before the station loses its user, by whom PlayerDead finds it.
    PlayerDead(user);
    int8_t side = 0;
    Station* station = FindStation(&user, side);
    if (!station) return;
    station->user = nullptr;
    station->isAlive = false;
    if (CGameNpc* hero = user.GetServerFightHero()) LeaveArena(*hero);
    user.orvik.state = kOrvikAway;
    user.orvik.fightRoom.reset();
    // The last one to leave closes the room, unless it is closed already.
    if (!IsClosed() && !HasUsers()) Close();
}

void OrvikFightRoom::LeaveFight() {
    for (const Side& side : m_sides) {
        for (const Station& station : side) {
            // Leaving blanks the station but doesn't erase it, so the loop can go on.
            if (station.user) LeaveFight(*station.user);
        }
    }
}

// The sides keep their size when users leave, so the stations have to be looked through.
bool OrvikFightRoom::HasUsers() const {
    const auto isThere = [](const Station& station) { return station.user != nullptr; };
    return std::any_of(std::begin(m_sides), std::end(m_sides),
                       [&](const Side& side) { return std::any_of(side.begin(), side.end(), isThere); });
}
