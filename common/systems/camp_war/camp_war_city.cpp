/*
 * Runs the cities of the camp war, where teams queue on two sides and the first of each fight a
 * round. Tick leads a city through peace, fight and safety; a city without defenders changes
 * hands. Teams also come and go between ticks, and CheckFightOver then settles a fight that has
 * lost a side. The counts are stored apart from the queues, so a change of teams must be followed
 * by Count. Events tell the outside what has happened. CampWarMap owns the cities and searches the
 * roads through those of one camp.
 */
#include "common/systems/camp_war/camp_war_city.h"

#include <algorithm>

#include "common/data/language.h"
#include "common/model/arithmetic.h"
#include "common/model/record/record_io.h"
#include "common/systems/camp_war/camp_war_events.h"
#include "common/world/game_host.h"
#include "common/world/wire.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine EV_CampWar_City_State("EV_CampWar_City_State", "p");
qo_lib::QoEventDefine EV_CampWar_City_ChangeCamp("EV_CampWar_City_ChangeCamp", "pp");
qo_lib::QoEventDefine EV_CampWar_Camp_Plunder("EV_CampWar_Camp_Plunder", "ipp");
qo_lib::QoEventDefine EV_CampWar_Team_Dismiss("EV_CampWar_Team_Dismiss", "p");
qo_lib::QoEventDefine EV_CampWar_Reload_Packet("EV_CampWar_Reload_Packet", "p");
qo_lib::QoEventDefine EV_CampWar_City_Team_Add("EV_CampWar_City_Team_Add", "p");
// The team, whether it was defending, and the amount.
qo_lib::QoEventDefine EV_CampWar_User_Add_Activity("EV_CampWar_User_Add_Activity", "pbi");

namespace {

constexpr int kTeamSize = 5;
constexpr double kDaySeconds = 86400;

// Whether a city that can be held gets a new army when it changes hands. kRaiseAtHome gives one
// only when the city returns to the camp in its table row.
enum EArmyReload { kRaiseNever = 0, kRaiseAlways = 1, kRaiseAtHome = 2 };

using Team = CampWarCityRecord::Team;

// Events carry plain pointers, so the caller must hold the Team while a broadcast runs.
const CampWarFightData* Event(const Team& team) {
    return team.get();
}

// Teams beyond the limit aren't sent. The callers therefore send the counts separately, and a
// reader knows the full numbers even with a part of the teams. Reader and writer must agree on
// withPlace.
void SerializeSide(QoPacket& packet, CampWarCityRecord::Side& side, size_t limit, bool withPlace) {
    const size_t count = SerializeCount<uint8_t>(packet, std::min(side.teams.size(), limit));
    SerializeElements(packet, side.teams, count, [&](Team& team) {
        packet << Made(team);
        if (withPlace) packet << team->serial << team->cityId;
    });
}

}  // namespace

bool CampWarCityBase::SerializeBase(QoPacket& packet) {
    return !(packet << camp << lastIncomeTime << lockedForOthersUntil << lockedForOwnUntil).IsError();
}

bool CampWarCityRecord::SerializeTeam(QoPacket& packet) {
    packet << state << nextFightTime << defenders.heroCount << attackers.heroCount << defenders.teamCount
           << attackers.teamCount;
    SerializeSide(packet, defenders, kShownTeams, true);
    SerializeSide(packet, attackers, kShownTeams, true);
    return !packet.IsError();
}

bool CampWarCityRecord::SerializeFightInfo(QoPacket& packet) {
    packet << camp << defenders.heroCount << attackers.heroCount << defenders.teamCount << attackers.teamCount;
    SerializeSide(packet, defenders, kWatchedTeams, false);
    SerializeSide(packet, attackers, kWatchedTeams, false);
    return !packet.IsError();
}

CampWarCityData::CampWarCityData(const SCampWarCityInfo& row, const SCampWarSettings& settings)
    : m_row(row), m_settings(settings) {
    // The table's camp holds the city until SerializeBase reads another or ChangeCamp sets one.
    camp = row.camp;
}

void CampWarCityData::SetCityState(CampWarCityState newState) {
    state = newState;
    Broadcast(EV_CampWar_City_State, this);
    Broadcast(EV_CampWar_Reload_Packet, this);
}

void CampWarCityData::Tick(uint32_t now) {
    // Attackers may already queue while the city is safe. The tick that ends the safety only
    // changes the state, so a fight begins with a later tick.
    if (state == kCitySafe) {
        if (now >= safeUntil) SetCityState(kCityPeace);
        return;
    }
    if (state == kCityPeace && attackers.teams.empty()) return;
    // 0 means that no round is planned. With a fightTime of 60, an attacker found at 1000 gets the
    // first round at 1060.
    if (nextFightTime == 0) {
        nextFightTime = now + m_settings.fightTime;
        SetCityState(kCityFight);
    }
    if (now >= nextFightTime) DealFight();
}

void CampWarCityData::Count() {
    for (Side* side : {&defenders, &attackers}) {
        side->teamCount = static_cast<int32_t>(side->teams.size());
        side->heroCount = 0;
        for (const Team& team : side->teams) side->heroCount += static_cast<int32_t>(team->heroes.size());
    }
}

void CampWarCityData::SetTeams(std::vector<Team> defending, std::vector<Team> attacking) {
    defenders.teams = std::move(defending);
    attackers.teams = std::move(attacking);
    Count();
}

void CampWarCityData::Enter(Side& side, const Team& team, ECampWarHeroState heroState) {
    // A team that brings a number keeps it. ChangeCamp sets it to 0 to have it numbered again.
    if (team->serial == 0) team->serial = nextSerial++;
    team->cityId = static_cast<int16_t>(GetId());
    team->SetHeroState(heroState);
    side.teams.push_back(team);
    Count();
}

void CampWarCityData::AddFightTeam(const Team& team) {
    // This goes by the camp in the table, not by the present holder, so a home camp is also
    // stronger when it attacks to win its city back. Camp 0 means that the city has no home camp.
    if (m_row.camp != 0 && m_row.camp == team->camp) team->UpPower(m_row.strengthen);
    if (team->camp == camp) {
        Enter(defenders, team, kCampHeroDefending);
    } else {
        Enter(attackers, team, kCampHeroAttacking);
        // An undefended city falls at once, without a round. The team has to be in the queue by
        // then, because ChangeCamp makes defenders of the attackers it finds there.
        if (defenders.teams.empty()) ChangeCamp(team);
    }
    Broadcast(EV_CampWar_City_Team_Add, this);
}

void CampWarCityData::DealFight() {
    if (attackers.teams.empty()) return EndFight();
    if (!defenders.teams.empty()) {
        // These are copies of the pointers, so both teams outlive their removal from the queue and
        // the events about them.
        const Team attacker = attackers.teams.front();
        const Team defender = defenders.teams.front();
        const int attack = attacker->GetTotleHp();
        const int defence = defender->GetTotleHp();
        // Each side loses the smaller of the two healths, and that amount is credited: 500 against
        // 300 counts 300 for both.
        const int activity = std::min(attack, defence);
        Broadcast(EV_CampWar_User_Add_Activity, Event(attacker), false, activity);
        // Owner 0 marks the city's own army, where there is no player to credit.
        if (defender->ownerId) Broadcast(EV_CampWar_User_Add_Activity, Event(defender), true, activity);

        const bool attackerWins = attack > defence;  // the defender wins a tie, and the empty team stays
        const Team& winner = attackerWins ? attacker : defender;
        const Team& loser = attackerWins ? defender : attacker;
        std::vector<Team>& losers = attackerWins ? defenders.teams : attackers.teams;
        // With 500 against 300 the winner keeps 200 and stays at the head of its queue for the
        // next round.
        winner->SetTotleHp(std::abs(attack - defence), m_settings.cureRates);
        loser->SetTotleHp(0, m_settings.cureRates);
        losers.erase(losers.begin());
        Count();
        // The loser has left the queue and the counts before its dismissal is announced.
        Broadcast(EV_CampWar_Team_Dismiss, Event(loser));
    }
    // The round may have taken the last team of a side. Attackers are tested first, so with both
    // sides empty the city keeps its camp, and ChangeCamp always gets an existing team.
    if (attackers.teams.empty()) return EndFight();
    if (defenders.teams.empty()) return ChangeCamp(attackers.teams.front());
    // The interval runs from now and not from the planned time, so rounds missed in a long pause
    // aren't made up.
    nextFightTime = GetServerTime() + m_settings.fightTime;
    Broadcast(EV_CampWar_Reload_Packet, this);
}

void CampWarCityData::EndFight() {
    // Without this, the next attack would meet the old time, and Tick would neither plan its first
    // round nor open the fight.
    nextFightTime = 0;
    SetCityState(kCityPeace);
}

// Needs an empty defending side, as its callers have checked. The new army is numbered and queued
// first, then the teams that came: after an army of 3 they start at 4.
void CampWarCityData::ChangeCamp(const Team& winner) {
    // The argument can refer to an element of the queue that is emptied next, so the team gets a
    // pointer of its own.
    const Team keptAlive = winner;
    const std::vector<Team> came = std::exchange(attackers.teams, {});
    nextFightTime = 0;
    nextSerial = 1;
    if (m_row.canHold) {
        // The event goes out before the camp changes: the city still shows its former holder, and
        // the team shows the new one.
        Broadcast(EV_CampWar_City_ChangeCamp, this, Event(keptAlive));
        camp = keptAlive->camp;
        if (m_row.armyReload == kRaiseAlways || (m_row.armyReload == kRaiseAtHome && camp == m_row.camp)) {
            CreateNpcArmy(m_row.armyNum);
        }
    } else {
        // A city that can't be held keeps its camp and gets its army back. The attackers of other
        // camps are then dismissed below.
        CreateNpcArmy(m_row.armyNum);
        Broadcast(EV_CampWar_Camp_Plunder, int{camp}, Event(keptAlive), this);
    }
    Count();
    for (const Team& team : came) {
        // Several camps can attack the same city. Only the teams of its holder stay, now as
        // defenders.
        if (team->camp == camp) {
            team->serial = 0;
            Enter(defenders, team, kCampHeroDefending);
        } else {
            Broadcast(EV_CampWar_Team_Dismiss, Event(team));
        }
    }
    safeUntil = GetServerTime() + m_settings.safeTime;
    // This comes last, so that its events show the new camp, the new defenders and the end of the
    // safety.
    SetCityState(kCitySafe);
}

// For use after teams have been removed: RemoveFightTeam and RemoveNpcArmy can empty a side, but
// don't end the fight themselves.
void CampWarCityData::CheckFightOver() {
    if (state != kCityFight) return;
    if (attackers.teams.empty()) return EndFight();
    if (defenders.teams.empty()) return ChangeCamp(attackers.teams.front());
    Broadcast(EV_CampWar_Reload_Packet, this);
}

template <class Test>
void CampWarCityData::RemoveTeams(const Test& test) {
    std::vector<Team> removed;
    for (Side* side : {&defenders, &attackers}) {
        const auto goes = [&](const Team& team) {
            // The test runs twice for a team, so it must give the same answer both times and
            // change nothing.
            if (test(*team)) removed.push_back(team);
            return test(*team);
        };
        side->teams.erase(std::remove_if(side->teams.begin(), side->teams.end(), goes), side->teams.end());
    }
    Count();
    // The events wait until both queues and the counts are right, so a handler finds the city in
    // order. The list keeps the removed teams alive until then.
    for (const Team& team : removed) Broadcast(EV_CampWar_Team_Dismiss, Event(team));
}

void CampWarCityData::RemoveFightTeam(uint64_t ownerId, int32_t serial) {
    RemoveTeams([=](const CampWarFightData& team) {
        // Serial 0 stands for all teams of the owner.
        return team.ownerId == ownerId && (serial == 0 || team.serial == serial);
    });
}

std::vector<Team> CampWarCityData::GetSysArmy() const {
    std::vector<Team> army;
    std::copy_if(defenders.teams.begin(), defenders.teams.end(), std::back_inserter(army),
                 [](const Team& team) { return team->ownerId == 0; });
    return army;
}

void CampWarCityData::RemoveNpcArmy(int teams) {
    const std::vector<Team> army = GetSysArmy();
    // The last teams go first: of 5 with 2 to remove, the first 3 stay. A negative number removes
    // none, and too high a number removes all.
    const size_t kept = army.size() - std::clamp<size_t>(std::max(teams, 0), 0, army.size());
    RemoveTeams([&](const CampWarFightData& team) {
        // Army teams share owner 0, so they are told apart by their address.
        return std::any_of(army.begin() + kept, army.end(), [&team](const Team& gone) { return gone.get() == &team; });
    });
}

// A wounded team keeps its last heroes, as CampWarFightData::SetTotleHp has left it.
void CampWarCityData::CreateNpcArmy(int teams, float hpRates) {
    const bool atHome = camp == m_row.camp;
    // An armyHp of 10000 with a strengthen of 20 gives 12000 while the home camp holds the city,
    // and 10000 under another camp.
    const int power = atHome ? m_row.armyHp / 100 * (m_row.strengthen + 100) : m_row.armyHp;
    for (int i = 0; i < teams; ++i) {
        const auto team = std::make_shared<CampWarFightData>();
        team->ownerName = LanStringFind("CAMP_WAR_NPC_NAME");
        team->head = static_cast<uint32_t>(m_row.armyHead);
        team->camp = camp;
        for (int behind = kTeamSize - 1; behind >= 0; --behind) {
            // Only the first team can be wounded. A sum of 2.5 gives two heroes nothing, then one
            // 0.5 and two 1, which adds up to 2.5 again.
            const float hpRate = i == 0 ? std::min(hpRates - static_cast<float>(behind), 1.0f) : 1.0f;
            // The negated test also skips a rate that is not a number.
            if (!(hpRate > 0)) continue;
            CampWarHeroData& data = Made(team->heroes.emplace_back());
            data.heroId = team->head;
            data.hpRate = hpRate;
            data.power = power;
            data.level = static_cast<int16_t>(m_row.armyLevel);
            data.color = m_row.armyColor;
            data.star = m_row.armyStar;
        }
        Enter(defenders, team, kCampHeroDefending);
    }
}

// The table describes the army, so the number of its teams and the health of the first are enough;
// the others count as whole. When reading, the camp must be known already, because CreateNpcArmy
// uses it, and the teams are added to those present.
bool CampWarCityData::SerializeSysArmy(QoPacket& packet) {
    const std::vector<Team> army = GetSysArmy();
    auto teams = static_cast<int16_t>(army.size());
    float hpRates = 0;
    if (!army.empty()) {
        for (const auto& hero : army.front()->heroes) hpRates += hero->hpRate;
    }
    if ((packet << teams << hpRates).IsError()) return false;
    if (packet.IsReading()) CreateNpcArmy(teams, hpRates);
    return true;
}

int CampWarCityData::GetIncome(uint32_t now) const {
    // The comparison keeps the unsigned difference from wrapping. Half a day at 100 a day gives
    // 50; the 0.1 keeps a result just below a whole number from losing 1 when it is cut.
    return now > lastIncomeTime ? Truncate((now - lastIncomeTime) / kDaySeconds * m_row.rewardNum + 0.1) : 0;
}

int CampWarCityData::DealIncome(uint32_t now) {
    const int income = GetIncome(now);
    // The time never moves back, so a clock that is behind can't bring income for the same period
    // twice.
    lastIncomeTime = std::max(lastIncomeTime, now);
    return income;
}

int CampWarCityData::GetUserTeamNum(uint64_t ownerId) const {
    int count = 0;
    for (const Side* side : {&defenders, &attackers}) {
        count += static_cast<int>(std::count_if(side->teams.begin(), side->teams.end(),
                                                [=](const Team& team) { return team->ownerId == ownerId; }));
    }
    return count;
}

int CampWarCityData::GetUserHeroNum(uint64_t ownerId) const {
    int count = 0;
    for (const Side* side : {&defenders, &attackers}) {
        for (const Team& team : side->teams) {
            if (team->ownerId == ownerId) count += static_cast<int>(team->heroes.size());
        }
    }
    return count;
}

// The map.

CampWarMap::CampWarMap(const SCampWarSettings& settings) {
    for (const SCampWarCityInfo* row : ResGetAllCampWarCity()) {
        m_cities.push_back(std::make_unique<CampWarCityData>(*row, settings));
    }
}

CampWarCityData* CampWarMap::GetCityData(int cityId) const {
    const auto found =
        std::find_if(m_cities.begin(), m_cities.end(), [cityId](const auto& city) { return city->GetId() == cityId; });
    return found == m_cities.end() ? nullptr : found->get();
}

int CampWarMap::CountCities(uint8_t camp) const {
    return static_cast<int>(
        std::count_if(m_cities.begin(), m_cities.end(), [camp](const auto& city) { return city->camp == camp; }));
}

bool CampWarMap::IsOpen(int cityId, uint8_t camp) const {
    const CampWarCityData* city = GetCityData(cityId);
    // An unknown city is closed. A safe one is open, since only a fight blocks the way.
    return city && city->camp == camp && city->state != kCityFight;
}

// A city from which the search has come back without success leads nowhere from any other either.
bool CampWarMap::Search(int from, int to, uint8_t camp, std::vector<int>& way, std::vector<int>& visited) const {
    if (std::find(visited.begin(), visited.end(), from) != visited.end() || !IsOpen(from, camp)) return false;
    visited.push_back(from);
    way.push_back(from);
    for (const int next : GetCityData(from)->GetInfo().linkedCities) {
        // The goal is compared before it is entered, so it may belong to another camp or be
        // fighting. It isn't added to the way: from 1 through 2 to 3 gives 1, 2. The first way
        // found is taken, which need not be the shortest.
        if (next == to || Search(next, to, camp, way, visited)) return true;
    }
    way.pop_back();
    return false;
}

bool CampWarMap::GetWay(int from, int to, uint8_t camp, std::vector<int>& way) const {
    std::vector<int> visited;
    // After a failure the way is empty, because Search takes back each city that leads nowhere.
    way.clear();
    return GetCityData(to) && Search(from, to, camp, way, visited);
}

std::vector<int> CampWarMap::GetOpenRoads(int from, uint8_t camp) const {
    std::vector<int> roads;
    std::vector<int> reached = {from};
    // The list grows during the loop and serves both as the queue and as the memory of cities
    // seen, so it is walked by index.
    for (size_t i = 0; i < reached.size(); ++i) {
        // A closed city can be reached but not passed: roads from open neighbours to it count,
        // while its own are left out.
        if (!IsOpen(reached[i], camp)) continue;
        const SCampWarCityInfo& row = GetCityData(reached[i])->GetInfo();
        roads.insert(roads.end(), row.linkTags.begin(), row.linkTags.end());
        for (const int next : row.linkedCities) {
            if (std::find(reached.begin(), reached.end(), next) == reached.end()) reached.push_back(next);
        }
    }
    return roads;
}
