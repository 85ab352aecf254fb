#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/hero_head.h"

struct CampWarFightData;
struct CampWarHeroData;

// How all windows of the camp war show its camps, heroes, teams and cities. Their pictures are frames of the sheets
// that the map holds.

const char* GetCampFlag(uint8_t camp);    // 0 means no camp
const char* GetCampTuBiao(uint8_t camp);  // its emblem
engine::Color GetCampColor(uint8_t camp);
std::string GetCampName(uint8_t camp);
const char* GetCampRewardIcon(uint8_t rewardType);  // of a city's income

engine::Ref<CStarLvHead> CreateCampHead(const CampWarHeroData& hero);
std::string GetTeamName(const CampWarFightData& team);  // its owner's, or that of the system's armies

// A row of the lists that name cities: those with a garrison, those with income, and the targets of a decree.
//
//     m_list = ListCities(Get(kList), [this](int index) {
//         SCityRow row{m_cities[index]};
//         row.facts = {{GetCampRewardIcon(type), numToThreeString(income)}};
//         row.onGoTo = [city = row.cityId] { GoToCity(city); };
//         return row;
//     });
//     m_list->Refill(m_cities.size());
//
// A row is 560 wide. Its facts are centred in columns at 292 and 385, and its button at 486.
struct SCityRow {
    struct SFact {
        const char* icon;  // null for none
        std::string text;
    };

    int cityId = 0;
    std::vector<SFact> facts;      // two at most
    std::function<void()> onGoTo;  // without it the row has no button
    const char* buttonKey = nullptr;
    std::function<void()> onButton;
};
CGridList* ListCities(engine::Node& panel, std::function<SCityRow(int index)> describe);

void GoToCity(int cityId);  // opens it, in place of the capital and the revenue
