#include "client/scene/hub/building_table.h"

#include "client/core/game_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_container.h"

namespace {

using Level = std::function<int()>;  // asked each time, since the settings are read anew with each start

Level Setting(const char* section, const char* key) {
    return [=] { return static_cast<int>(GetSpecialSetting(section, key)); };
}

int PondLevel() {
    return CGsCfg::PondLevel;
}

SBuilding::Gate FromLevel(const Level& level, const char* refusalKey = "BUILD_OPEN_LEVEL") {
    return {[=](const CGameUser& user) { return user.GetLevel() >= level(); },
            [=](const CGameUser&) { ShowTip(FormatText(LanStringFind(refusalKey), level())); }};
}

void OpenAndRefresh(EFUNC_TYPE id) {
    if (CGameBaseLayer* window = OpenWindow(id)) window->OpenUI();
}

bool HasFreeDraw(const CGameUser& user) {
    constexpr int64_t kLateSeconds = 500;
    return std::min(user.lottery.gold.nextFreeTime, user.lottery.diamond.nextFreeTime) + kLateSeconds < GetServerTime();
}

std::optional<SBuilding::TimeLeft> ChallengeTimeLeft(const CGameUser&) {
    const uint32_t now = GetServerTime();
    if (now >= App()->kusoEndTime) return std::nullopt;
    return SBuilding::TimeLeft{App()->kusoEndTime - now, "%d:%d:%d"};
}

bool IsChallengeOn(const CGameUser& user) {
    return ChallengeTimeLeft(user).has_value();
}

// clang-format off
const std::vector<SBuilding> kBuildings = {
    {kFuncExplore,   kFrontLayer,  {1, 11, 1},                   "nearbuilding_1"},
    {kFuncDuels,     kFrontLayer,  {2, 12, 2},                   "nearbuilding_2"},
    {kFuncCampaign,  kFrontLayer,  {3, 13, 3},                   "nearbuilding_3"},
    {kFuncLottery,   kFrontLayer,  {4, 19, 8, 10, 2858},         "nearbuilding_8", {}, {}, {{}, HasFreeDraw, {}}},
    {kFuncOrvik,     kFrontLayer,  {5, 14, 4},                   "nearbuilding_4", {}, OpenAndRefresh},
    {kFuncMining,    kFrontLayer,  {6, 15, 5, 0, 0, 2808, 2807}, "nearbuilding_5",
        FromLevel(Setting("mining", "enter_hall_level"))},
    {kFuncShop,      kFrontLayer,  {7, 16, 6},                   "nearbuilding_6"},
    {kFuncMerchant,  kFrontLayer,  {9, 18, 7},                   "nearbuilding_7", {}, {}, {IsMerchantStaying, {}, {}}},
    {kFuncPond,      kFrontLayer,  {30, 1, 9},                   "nearbuilding_9", FromLevel(PondLevel)},
    {kFuncRankings,  kFrontLayer,  {2135, 31, 10},               "nearbuilding_10",
        FromLevel(Setting("misc", "open_top_level"), "MSG_NEED_LEV")},
    {kFuncPveOrvik,  kFrontLayer,  {37, 38, 39},                 "nearbuilding_11",
        FromLevel(Setting("pveorvik", "enter_hall_level"))},
    {kFuncCampWar,   kFrontLayer,  {3054, 3055, 3056},           "CAMP_BUILD_TITLE"},
    {kFuncChallenge, kFrontLayer,  {44, 0, 42, 0, 0, 46},        nullptr, {}, {}, {IsChallengeOn, {}, ChallengeTimeLeft}},
    {kFuncTower,     kCenterLayer, {1, 2, 3},                    "centerbuilding_3", {}, OpenAndRefresh},
    {kFuncWorldBoss, kCenterLayer, {3, 4, 1, 0, 0, 2806, 2805},  "centerbuilding_1"},
    {kFuncFamily,    kCenterLayer, {7, 17, 5},                   "centerbuilding_5",
        FromLevel(Setting("family", "join_level")), OpenAndRefresh},
};
// clang-format on

}  // namespace

const std::vector<SBuilding>& AllBuildings() {
    return kBuildings;
}

EFUNC_TYPE GetRealTag(ECityLayer layer, int tag) {
    for (const SBuilding& row : kBuildings) {
        const int known = row.id == kFuncCampWar ? row.tags.plate : row.tags.building;  // tables name it by its plate
        if (row.layer == layer && known == tag) return row.id;
    }
    return kFuncNone;
}
