#pragma once

#include <array>

#include "common/systems/camp_war/camp_war_team.h"

class CGameNpc;
class CGameUser;

// A player in the camp war: post, income, claimed rewards, heroes and teams.
//
// Heroes and teams are shared with the cities in which they stand, so either side may be destroyed first.
class CampWarUserData {
public:
    enum EFightCheck { kCanFight = 0, kHeroInCure = 7, kHeroBusy = 10 };  // among the camp war's error codes

    using Hero = std::shared_ptr<CampWarHeroData>;
    using Team = std::shared_ptr<CampWarFightData>;

    CampWarHeroData GetHeroData(uint32_t heroId) const;  // a hero who is new to the war has full health
    Hero Enlist(uint32_t heroId);                        // makes the record of one who is new
    Hero Enlist(CGameNpc& hero);                         // and brings it up to date

    EFightCheck CheckCreateFight(const std::vector<CGameNpc*>& fighters);
    Team CreateFightTeam(const CGameUser& user, const std::vector<CGameNpc*>& fighters);
    void RemoveFightTeam(const CampWarFightData& team);
    void RemoveAllFightTeam();

    void GetNeedCureHero(std::vector<Hero>& wounded);
    void CheckUserHeroState();  // heals the heroes whose cure is over
    void ResetHeroState();      // and calls all others home
    void CureHero(const std::vector<uint32_t>& heroIds);

    bool Serialize(qo_lib::QoPacket& packet, int form);  // 1 to 5; each form adds to the one before
    bool SerializeHero(qo_lib::QoPacket& packet);        // reading replaces the heroes and the teams

    uint64_t userId = 0;
    std::string name;
    uint8_t post = 1;  // in campWarPost.csv
    int32_t fightCount = 0;
    uint8_t donations = 0;  // today
    uint32_t collectionDay = 0;
    uint32_t weeklyRewardWeek = 0;
    uint32_t worshipDay = 0;
    std::array<uint32_t, 2> banquetDays{};
    uint32_t contributionYesterday = 0;  // decides the player's share of the camp's rewards
    uint32_t contributionToday = 0;
    uint32_t shownCounter = 0;

    // Only the server knows the meaning of these.
    std::array<uint32_t, 3> serverNumbers{};
    uint8_t serverState = 0;
    int32_t serverBalance = 0;

    std::vector<Hero> heroes;
    std::vector<Team> teams;

private:
    Hero Find(uint32_t heroId) const;  // null for a hero who is new to the war
    void SerializeTeam(qo_lib::QoPacket& packet, CampWarFightData& team);
};
