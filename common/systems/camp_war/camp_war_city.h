#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "common/data/camp_war_tables.h"
#include "common/systems/camp_war/camp_war_settings.h"
#include "common/systems/camp_war/camp_war_team.h"

enum CampWarCityState : uint8_t { kCityPeace = 0, kCityFight = 1, kCitySafe = 2 };

// A city's owner and its situation.
struct CampWarCityBase {
    bool SerializeBase(qo_lib::QoPacket& packet);  // without the state

    uint32_t GetLockEnd(uint8_t ownCamp) const { return camp == ownCamp ? lockedForOwnUntil : lockedForOthersUntil; }

    uint8_t camp = 0;
    uint8_t state = kCityPeace;
    uint32_t lastIncomeTime = 0;
    uint32_t lockedForOthersUntil = 0;  // camp skills keep teams out
    uint32_t lockedForOwnUntil = 0;
};

// The same with the city's teams: all that players can see of it.
struct CampWarCityRecord : CampWarCityBase {
    using Team = std::shared_ptr<CampWarFightData>;
    static constexpr int kShownTeams = 10;   // of each side, in the team form
    static constexpr int kWatchedTeams = 4;  // in the watch form

    // The lists that a client reads are cut short; the counts are not.
    struct Side {
        int32_t heroCount = 0;
        int32_t teamCount = 0;
        std::vector<Team> teams;
    };

    bool SerializeTeam(qo_lib::QoPacket& packet);
    bool SerializeFightInfo(qo_lib::QoPacket& packet);  // for players who watch the fight

    uint32_t safeUntil = 0;
    uint32_t nextFightTime = 0;  // 0 while no clash is due
    Side defenders;
    Side attackers;
};

// One city of the camp war. Where the war is decided, Tick runs its clashes. The first attacking team meets the first
// defending one, and the stronger team continues with what is left of it. When no defender is left, the attacker takes
// the city or plunders it.
//
// Each of these functions may raise events of camp_war_events.h. Their handlers must not change the city's teams.
class CampWarCityData : public CampWarCityRecord {
public:
    CampWarCityData(const SCampWarCityInfo& row, const SCampWarSettings& settings);

    int GetId() const { return m_row.id; }
    const SCampWarCityInfo& GetInfo() const { return m_row; }
    void Take(CampWarCityRecord told) { static_cast<CampWarCityRecord&>(*this) = std::move(told); }

    void Tick(uint32_t now);
    void AddFightTeam(const Team& team);  // of the city's camp: to defend it; of another: to attack it
    // These send teams home. Call CheckFightOver afterwards.
    void RemoveFightTeam(uint64_t ownerId, int32_t serial = 0);  // 0: all of that owner's
    void RemoveNpcArmy(int teams);                               // that many of the system's, from the last on
    void CheckFightOver();
    void SetTeams(std::vector<Team> defending, std::vector<Team> attacking);  // puts stored teams back as they were

    static constexpr float kWholeTeam = 5.00001f;
    void CreateNpcArmy(int teams, float hpRates = kWholeTeam);  // the sum of them in the first team
    bool SerializeSysArmy(qo_lib::QoPacket& packet);            // the garrison's size and strength; reading creates it
    int DealIncome(uint32_t now);                               // returns the income since the last call and resets it
    int GetIncome(uint32_t now) const;

    int GetUserTeamNum(uint64_t ownerId) const;
    int GetUserHeroNum(uint64_t ownerId) const;
    int GetSysArmyNum() const { return static_cast<int>(GetSysArmy().size()); }

    int32_t nextSerial = 1;

private:
    void SetCityState(CampWarCityState newState);
    void DealFight();
    void ChangeCamp(const Team& winner);
    void EndFight();
    void Enter(Side& side, const Team& team, ECampWarHeroState heroState);
    template <class Test>
    void RemoveTeams(const Test& test);
    std::vector<Team> GetSysArmy() const;
    void Count();

    const SCampWarCityInfo& m_row;
    const SCampWarSettings& m_settings;
};

// All cities of one war, with the roads between them.
class CampWarMap {
public:
    explicit CampWarMap(const SCampWarSettings& settings);

    CampWarCityData* GetCityData(int cityId) const;  // null for an unknown one
    const std::vector<std::unique_ptr<CampWarCityData>>& Cities() const { return m_cities; }
    int CountCities(uint8_t camp) const;

    // Whether a team can get from one city to another through cities of its own camp without a fight. "way" then holds
    // the cities from the first to the one before the last.
    bool GetWay(int from, int to, uint8_t camp, std::vector<int>& way) const;
    // The roads that lead on from wherever the camp can get to, by their tags on the map's picture.
    std::vector<int> GetOpenRoads(int from, uint8_t camp) const;

private:
    bool IsOpen(int cityId, uint8_t camp) const;
    bool Search(int from, int to, uint8_t camp, std::vector<int>& way, std::vector<int>& visited) const;

    std::vector<std::unique_ptr<CampWarCityData>> m_cities;  // in the order of their table
};
