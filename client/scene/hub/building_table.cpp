/*
 * A fixed table ties each building's id to its layer, its widget tags and its name's key.
 * AllBuildings hands out the table itself, and GetRealTag searches it the other way round, from
 * layer and tag to id.
 */
#include "client/scene/hub/building_table.h"

namespace {

// clang-format off
const std::vector<SBuilding> kBuildings = {
    {kFuncExplore,   kFrontLayer,  {1, 11, 1},                   "nearbuilding_1"},
    {kFuncDuels,     kFrontLayer,  {2, 12, 2},                   "nearbuilding_2"},
    {kFuncCampaign,  kFrontLayer,  {3, 13, 3},                   "nearbuilding_3"},
    {kFuncLottery,   kFrontLayer,  {4, 19, 8, 10, 2858},         "nearbuilding_8"},
    {kFuncOrvik,     kFrontLayer,  {5, 14, 4},                   "nearbuilding_4"},
    {kFuncMining,    kFrontLayer,  {6, 15, 5, 0, 0, 2808, 2807}, "nearbuilding_5"},
    {kFuncShop,      kFrontLayer,  {7, 16, 6},                   "nearbuilding_6"},
    {kFuncMerchant,  kFrontLayer,  {9, 18, 7},                   "nearbuilding_7"},
    {kFuncPond,      kFrontLayer,  {30, 1, 9},                   "nearbuilding_9"},
    {kFuncRankings,  kFrontLayer,  {2135, 31, 10},               "nearbuilding_10"},
    {kFuncPveOrvik,  kFrontLayer,  {37, 38, 39},                 "nearbuilding_11"},
    {kFuncCampWar,   kFrontLayer,  {3054, 3055, 3056},           "CAMP_BUILD_TITLE"},
    {kFuncChallenge, kFrontLayer,  {44, 0, 42, 0, 0, 46},        nullptr},
    {kFuncTower,     kCenterLayer, {1, 2, 3},                    "centerbuilding_3"},
    {kFuncWorldBoss, kCenterLayer, {3, 4, 1, 0, 0, 2806, 2805},  "centerbuilding_1"},
    {kFuncFamily,    kCenterLayer, {7, 17, 5},                   "centerbuilding_5"},
};
// clang-format on

}  // namespace

// The rows live as long as the program, so pointers to them stay valid. The table is filled during
// static initialisation, so initialisers in other source files must not rely on it.
const std::vector<SBuilding>& AllBuildings() {
    return kBuildings;
}

EFUNC_TYPE GetRealTag(ECityLayer layer, int tag) {
    for (const SBuilding& row : kBuildings) {
        const int known = row.id == kFuncCampWar ? row.tags.plate : row.tags.building;  // tables name it by its plate
        // The layer must match too, because tags repeat between layers: 3 is the campaign in
        // front, but the world boss in the centre. For kFuncCampWar, 3055 matches and 3054
        // doesn't.
        if (row.layer == layer && known == tag) return row.id;
    }
    return kFuncNone;
}
