/*
 * Decides whether a player may enter, reset or fast-climb the tower, and works out the prices and
 * rewards there. It only reads the player: a caller that gets kBabelOk has to take the diamonds
 * and count the reset or climb itself. Limits come from the "babel" settings, climb prices from
 * the VIP table and rewards from the game script.
 */
#include "common/systems/tower/tower_system.h"

#include <algorithm>

#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/tower/user_tower.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

using qo_lib::qoLog;

QO_DEFINE_CLASS(CGsBabelMgr, CGameSystemImp, 0)

namespace {

// For values with a default: a failure is only logged.
template <class... Arguments>
bool AskScript(const char* errorText, const char* function, const char* signature, Arguments... arguments) {
    // A missing script counts as a failed call, so callers fall back to their default in both
    // cases.
    const char* error = GameScript() ? GameScript()->Call(function, signature, arguments...) : "there is no script";
    if (error) qoLog().Info(errorText, error);
    return !error;
}

}  // namespace

CGsBabelMgr* BabelSystem_Shared() {
    return FindSystem<CGsBabelMgr>(kTowerSystemName);
}

bool STowerReward::Serialize(qo_lib::QoPacket& packet) {
    return !(packet << gold << patches << itemId << itemCount).IsError();
}

BabelError CGsBabelMgr::CheckEnter(const CGameUser& user) const {
    const int level = GetSpecialSetting("babel", "enter_level");
    return user.GetLevel() < level ? kBabelLacksLevel : kBabelOk;
}

BabelError CGsBabelMgr::CheckReset(const CGameUser& user) const {
    if (user.tower.resets >= user.GetMaxBabelResetNum()) return kBabelNoResetLeft;
    return user.GetBabel().IsFaight() ? kBabelOk : kBabelUntouched;
}

// The VIP test comes first, so that a missing price afterwards can only mean that the climbs are
// used up.
BabelError CGsBabelMgr::CheckFastFight(const CGameUser& user) const {
    const SVipInfo* vip = user.GetVipInfo();
    if (!vip || vip->babelFast.empty()) return kBabelNoClimbs;
    const std::optional<int> price = FastPrice(user);
    if (!price) return kBabelNoClimbLeft;
    if (CountFastFloors(user) == 0) return kBabelNothingToClimb;
    return user.data.diamonds < *price ? kBabelLacksDiamonds : kBabelOk;
}

// Both ends count: from floor 5 with best floor 8 it is 8 - 5 + 1 = 4 floors, or 3 if fast_num is
// 3. A player already on the best floor gets 0, not 1.
int CGsBabelMgr::CountFastFloors(const CGameUser& user) {
    const int floor = user.GetBabel().floor;
    const int lastFloor = GetSpecialSetting("babel", "enter_max_floor");
    if (floor < 1 || floor >= user.tower.bestFloor || floor >= lastFloor) return 0;
    const int most = GetSpecialSetting("babel", "fast_num");
    return std::min(std::min(user.tower.bestFloor, lastFloor) - floor + 1, most);
}

// The climbs already made are the index of the next price: with three prices, the fourth climb has
// none.
std::optional<int> CGsBabelMgr::FastPrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    const size_t climbs = user.GetBabel().fastFights;
    return vip && climbs < vip->babelFast.size() ? std::optional(vip->babelFast[climbs]) : std::nullopt;
}

// After an error the answer is a fresh, empty reward, so values that the script had already set
// are dropped.
STowerReward CGsBabelMgr::GetRewardInfo(const CGameUser& user, int floor) {
    STowerReward reward;
    const bool isTold =
        CallScript("CGsBabelMgr::GetRewardInfo:GetBabelReward error: %s", "GetBabelReward", "ii:iiii", floor,
                   int{user.GetLevel()}, &reward.gold, &reward.patches, &reward.itemId, &reward.itemCount);
    return isTold ? reward : STowerReward();
}

SReward CGsBabelMgr::GetFastBabelExpItem(const CGameUser& user, int floor) {
    SReward item;
    const bool isTold = AskScript("GetFastBabelExpItem error %s", "GetFastBabelExpItem", "ii:ii", int{user.GetLevel()},
                                  floor, &item.code, &item.count);
    return isTold ? item : SReward{3000, 1};
}

int CGsBabelMgr::GetBabelExp(const CGameUser& user, int floor) {
    int exp = 0;
    return AskScript("GetBabelExp error %s", "GetBabelExp", "ii:i", int{user.GetLevel()}, floor, &exp) ? exp : 100;
}
