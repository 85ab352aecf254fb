/*
 * Asks a script for the wheel's numbers, and works out a player's remaining spins from the spins
 * earned, the VIP level and the spins already used.
 */
#include "common/systems/recharge_return/wheel.h"

#include <algorithm>

#include "common/data/columns.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"

std::vector<int> WheelNumbers() {
    const char* numbers = nullptr;
    if (!CallScript("GetRRturnNum error: %s", "GetRRturnNum", ":s", &numbers)) return {};
    return SplitList<int>(numbers ? numbers : "");
}

int SpinsLeft(const CGameUser& user) {
    // The subtraction is done in 64 bits before the clamp: 3 earned and 5 used give 0, not -2.
    return static_cast<int>(std::max<int64_t>(0, int64_t{user.GetRReturnNum()} - user.rechargeReturn.spins));
}

int SpinsLeftToday(const CGameUser& user) {
    const SVipInfo* level = user.GetVipInfo();
    return std::max(0, (level ? level->rechargeReturn : 0) - user.rechargeReturn.spinsToday);
}
