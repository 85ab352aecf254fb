#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "common/systems/camp_war/camp_war_team.h"

// The section "campWar" of game_special.ini, with all times in seconds. Times of the day count from midnight.
struct SCampWarSettings {
    static constexpr int kMeals = 4;
    static constexpr int kDonations = 3;

    static std::optional<SCampWarSettings> Read();  // none, and the log says why, when a list has the wrong length

    int openLevel = 0;  // of the player
    int heroLevel = 0;
    uint32_t safeTime = 0;   // a city's rest after its fall
    uint32_t fightTime = 0;  // from clash to clash
    uint32_t startTime = 0;  // when teams may be sent
    uint32_t endTime = 0;
    float plunderRate = 0;

    SCureRates cureRates;
    int cureGold = 0;      // for each second that is left
    int cureDiamonds = 0;  // for each hero
    int cureItem = 0;

    uint32_t treasonStartTime = 0;  // between these two times nobody can change camps
    uint32_t treasonEndTime = 0;
    int treasonDiamonds = 0;

    int worshipReward = 0;
    uint32_t banquetStartTime = 0;  // when one may be opened
    uint32_t banquetEndTime = 0;
    uint32_t banquetLength = 0;
    uint32_t banquetPowerLength = 0;  // how long its strength lasts
    std::vector<int> mealCosts;
    std::vector<int> mealRewards;

    int donationsPerDay = 0;
    std::vector<int> donationCosts;
    std::vector<int> donationResources;  // for the camp
    std::vector<int> donationFeats;      // for the player
};
