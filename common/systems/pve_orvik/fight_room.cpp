/*
 * Runs a fight between a player's heroes and those made from another player's ranking entry, with
 * both sides controlled by the AI. EnterFight places the two line-ups and fills in a report for
 * each side. The fight then ends when a side has nobody left alive, when time runs out or when the
 * attacker leaves. Both line-ups, the map and the result are shared by these paths, and m_result
 * is set before Decide is called, so that it is there when the state changes. The room closes only
 * after the attacker has left.
 */
#include "common/systems/pve_orvik/fight_room.h"

#include <algorithm>
#include <vector>

#include "common/battle/ai/ai_object.h"
#include "common/battle/fighters.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/arena/fighters.h"
#include "common/systems/group/group_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/lbs/lbs_system.h"
#include "common/systems/pve_orvik/pve_orvik_system.h"
#include "common/world/game_host.h"

qo_lib::QoEventDefine EV_PVEFightRoomState("EV_PVEFightRoomState", "pi");
qo_lib::QoEventDefine EV_PVEMAXTopChange("EV_PVEMAXTopChange", "pii");

namespace {

// The order must match the members of CFightRoom::SStates.
constexpr CFightRoom::SStates kStates{PveOrvikFightRoom::kRuns, PveOrvikFightRoom::kDecided, PveOrvikFightRoom::kTimeUp,
                                      PveOrvikFightRoom::kClosed};
constexpr char kAi[] = "clever";

// Called twice with the two entries swapped, so that each player gets a report from their own
// point of view. The heroes are added as they enter the arena.
PveOrvikFightInfo BeginReport(const PveOrvikTopInfo& own, const PveOrvikTopInfo& opponent, uint8_t side) {
    PveOrvikFightInfo report;
    report.opponent = opponent.name;
    report.head = opponent.head;
    report.level = opponent.level;
    report.opponentRank = opponent.rank;
    report.ownRank = own.rank;
    report.time = GetServerTime();
    report.side = side;
    return report;
}

// Refreshes the heroes as well, so that they begin with everything from their bonuses.
void GiveGroupBonuses(const std::vector<GroupUserInfo>& groups, const std::vector<CGameNpc*>& fighters) {
    // Without a group system the bonuses are left out, but the heroes are still refreshed.
    if (const CGsGroupMgr* system = GroupSystem_Shared()) system->GetFightTemp(groups, fighters);
    for (CGameNpc* fighter : fighters) fighter->AddFightTemp();
}

}  // namespace

PveOrvikFightRoom::PveOrvikFightRoom() : CFightRoom(kStates, 0) {
}

PveOrvikFightRoom::PveOrvikFightRoom(CGameUser& attacker, const PveOrvikTopInfo& own, const PveOrvikTopInfo& defender)
    : CFightRoom(kStates, CGsPveOrvikMgr::Setting("playtime") * 1000),
      m_attacker(&attacker),
      m_own(own),
      m_defender(defender),
      m_attackersReport(BeginReport(own, defender, PveOrvikFightInfo::kAttacked)),
      m_defendersReport(BeginReport(defender, own, PveOrvikFightInfo::kDefended)) {
    Listen(EVENT_CRE_DIE, this, &PveOrvikFightRoom::Event_Die);
}

void PveOrvikFightRoom::EnterFight(CMap& map) {
    // Has to come first, since both Enter methods dereference m_map.
    m_map = &map;
    // Each side's rate depends on its own VIP level against the other's, hence the swapped
    // arguments in the next call.
    EnterAttackers(GetVipAttackRate(m_own.vipLevel, m_defender.vipLevel));
    EnterDefenders(GetVipAttackRate(m_defender.vipLevel, m_own.vipLevel));
}

void PveOrvikFightRoom::EnterAttackers(float attackRate) {
    const Stations& stations = LBSSystem_Shared()->GetLeftStations();
    std::vector<CGameNpc*> fighters;
    for (const int32_t slot : m_attacker->pveOrvik.attack) {
        CGameNpc* hero = slot == kNoHero ? nullptr : m_attacker->GetHeroes().GetHero(slot);
        if (!hero) continue;
        // Counts the heroes placed so far, not the slots, so gaps close up. If the second of three
        // slots is empty, the third hero takes the second station and the number 2.
        const size_t place = fighters.size();
        if (place == 0) m_attacker->SetServerFightHero(hero);
        m_attackers[place] = hero->GetObjId();
        m_attackersReport.ownHeroes.emplace_back().SetDate(*hero);
        m_defendersReport.opponentHeroes.emplace_back().SetDate(*hero);
        fighters.push_back(hero);
        EnterArena(*hero, *m_map, {kOwnSide, stations[place], static_cast<uint8_t>(place + 1), 0, attackRate, kAi});
    }
    // Runs after the loop, so that the bonuses are worked out for the complete line-up.
    GiveGroupBonuses(m_attacker->GetGroups(), fighters);
}

void PveOrvikFightRoom::EnterDefenders(float attackRate) {
    const Stations& stations = LBSSystem_Shared()->GetRightStations();
    std::vector<CGameNpc*> fighters;
    // The attacker's heroes belong to the player and are only remembered by id, but these are made
    // for this fight and held by the room in m_defenders.
    m_defenders = m_defender.MakeDefenders();
    for (const COwnedNpc& defender : m_defenders) {
        CGameNpc* hero = defender.Get();
        if (!hero) continue;
        const size_t place = fighters.size();
        m_defendersReport.ownHeroes.emplace_back().SetDate(*hero);
        m_attackersReport.opponentHeroes.emplace_back().SetDate(*hero);
        fighters.push_back(hero);
        EnterArena(*hero, *m_map, {kEnemySide, stations[place], static_cast<uint8_t>(place + 1), 0, attackRate, kAi});
    }
    GiveGroupBonuses(m_defender.GetFightGroups(), fighters);
}

bool PveOrvikFightRoom::HasFighters(int8_t side) const {
    const auto isAlive = [](const CGameNpc* hero) { return hero && !hero->IsDead(); };
    if (side == kOwnSide) {
        // An id that no longer leads to a hero counts as fallen, as does a dead hero.
        return std::any_of(m_attackers.begin(), m_attackers.end(), [&](uint32_t id) { return isAlive(FindNpc(id)); });
    }
    return std::any_of(m_defenders.begin(), m_defenders.end(),
                       [&](const COwnedNpc& defender) { return isAlive(defender.Get()); });
}

// Where the last two fall together, the attacker has won.
void PveOrvikFightRoom::Event_Die(CGameCreature* creature) {
    // The event reports deaths from elsewhere too, so other maps are filtered out. Deaths after
    // the decision must not change the result.
    if (!IsFighting() || creature->GetMap() != m_map) return;
    if (!HasFighters(kOwnSide)) m_result = kDefenderWon;
    if (!HasFighters(kEnemySide)) m_result = kAttackerWon;
    if (m_result == kOpen) return;
    StopFighters(*m_map);
    Decide();
}

void PveOrvikFightRoom::OnTimeUp() {
    // The attacker has to win within the time; a fight still open at its end goes to the defender.
    m_result = kDefenderWon;
    if (m_map) StopFighters(*m_map);
}

void PveOrvikFightRoom::LeaveFight() {
    if (!m_attacker) return;
    const auto self = std::exchange(m_attacker->pveOrvik.fightRoom, nullptr);  // it may be the last to hold this room
    // The list is emptied as it is taken, so the room no longer refers to heroes that are leaving
    // the arena.
    for (const uint32_t id : std::exchange(m_attackers, {})) {
        if (CGameNpc* hero = FindNpc(id)) LeaveArena(*hero);
    }
    // Leaving early is a defeat. Once the fight is decided, the result stays as it is.
    if (IsFighting()) {
        m_result = kDefenderWon;
        if (m_map) StopFighters(*m_map);
        Decide();
    }
    // Must precede CheckOver, which closes the room only without an attacker. It also makes a
    // second LeaveFight return at once.
    m_attacker = nullptr;
    CheckOver();
}

void PveOrvikFightRoom::CheckOver() {
    if (!m_attacker && !IsClosed()) Close();
}

void PveOrvikFightRoom::OnState() {
    Broadcast(EV_PVEFightRoomState, this, GetState());
}
