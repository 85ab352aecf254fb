#pragma once

#include <cstdint>
#include <optional>

#include "common/systems/camp_war/camp_war_settings.h"
#include "common/world/game_system.h"

class CGameUser;

constexpr uint8_t kCampPostLowest = 1;
constexpr uint8_t kCampPostHead = 11;  // of the whole camp

// The results of rules and servers, and the texts that players see for them.
enum CampWarError : int {
    kCampWarOk = 0,
    kCampWarLacksDiamonds = 1,
    kCampWarLacksLevel = 2,
    kCampWarNoCamp = 3,
    kCampWarCityChanged = 4,  // or nothing leads there any more
    kCampWarManyTeams = 5,
    kCampWarCitySafe = 6,
    kCampWarHeroInCure = 7,
    kCampWarLacksGold = 8,
    kCampWarWrongTime = 9,  // or the player has already done it
    kCampWarHeroBusy = 10,
    kCampWarNotHead = 11,
    kCampWarWrongBanquetTime = 12,
    kCampWarLacksResources = 13,
    kCampWarSkillCools = 14,
    kCampWarArmyFull = 15,
    kCampWarNoArmy = 16,
    kCampWarLockedForOthers = 17,  // by a truce banner
    kCampWarLockedForOwn = 18,     // by a siege
    kCampWarSkillUsed = 19,        // from here on no refusals, except the last
    kCampWarDonated = 20,
    kCampWarWorshipped = 21,
    kCampWarLacksCureItem = 22,
};

// The game system "campwar": three camps fight for the cities of one map, with numbers instead of battles. This is
// what both ends check. The cities are in camp_war_city.h, and a player's part in the war in camp_war_user.h.
//
// Every hero of a player has the bonus of the player's post, as a CRosterBonus. Refresh it when the post changes.
class CGsCampWarMgr : public CGameSystemImp {
    QO_CLASS(CGsCampWarMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;  // fails when the lists of the banquet or the donations do not fit

    const SCampWarSettings& GetSettings() const { return m_settings; }

    CampWarError CheckOpenPanel(const CGameUser& user) const;
    CampWarError CheckOpenCity(const CGameUser& user) const;
    CampWarError CheckCanOpenBanquet(const CGameUser& user) const;

    bool IsWarTime() const;      // teams may be sent
    bool IsTreasonTime() const;  // whether players can change camps now
    bool IsBanquetTime() const;  // a banquet may be opened

private:
    SCampWarSettings m_settings;
};

CGsCampWarMgr* CampWarSystem_Shared();  // null without a world
