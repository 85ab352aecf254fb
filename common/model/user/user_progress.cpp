// Everything that grows with play and time: level, stamina, skill points, and all that resets each day.

#include <algorithm>
#include <cstdlib>

#include "common/data/level_tables.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/activity/user_activities.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/group/group_record.h"
#include "common/systems/lbs/lbs_system.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/pond/user_pond.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

namespace {

constexpr uint8_t kDefaultMaxSkillPoints = 10;
constexpr int kChallengeTargets = 5;

uint32_t UserSetting(const char* key, uint32_t fallback) {
    const int value = GetSpecialSetting("user", key);
    return value > 0 ? value : fallback;
}

// The points that have grown since the last time, but at most the missing ones. The rest of a period is lost. The other
// end's clock may be a little ahead, and a clock that has been set back brings nothing. A time more than a day ahead
// comes from a wrong clock, and then all points have grown.
int TakeGrownPoints(uint32_t& lastAddTime, uint32_t period, int missing) {
    constexpr uint32_t kDay = 24 * 3600;
    const uint32_t now = GetServerTime();
    if (std::abs(int64_t{now} - lastAddTime) < period) return 0;
    const uint32_t since = std::exchange(lastAddTime, now);
    if (since > now && since - now <= kDay) return 0;
    return static_cast<int>(std::min<uint32_t>((now - since) / period, missing));
}

// True when the day has changed since the last call.
bool BeginDay(uint32_t& day, int hour) {
    if (!HasDayChanged(day, hour)) return false;
    day = GetNowDay(hour);
    return true;
}

int FirstUnset(const SBitSet<1>& bits, int count) {
    int bit = 0;
    while (bit < count && bits.Test(bit)) ++bit;
    return bit;
}

}  // namespace

uint32_t _GetBpAddTime() {
    return std::min(UserSetting("bpaddtime", 15), UINT32_MAX / 60) * 60;
}

uint32_t GetSPAddTime() {
    return UserSetting("spaddtime", 60);
}

bool CGameUser::CanAddExp(int /*amount*/) const {
    return data.level < GetRoleMaxLevel();
}

int CGameUser::AddExp(int amount, bool notify, bool flag) {
    const SUserUpLevelInfo* row = ResFindUserUpLevelInfo(data.level);
    if (!CanAddExp(amount) || amount <= 0 || !row) return 0;

    const uint16_t oldLevel = data.level;
    const int16_t oldStamina = stamina.points;
    int64_t exp = int64_t{data.exp} + amount;
    int64_t points = oldStamina;
    while (row && exp >= row->needExp && data.level < GetRoleMaxLevel()) {
        exp -= row->needExp;
        row = ResFindUserUpLevelInfo(++data.level);
        if (row) points += row->rewardBp;
    }
    data.exp = Saturate(exp);
    stamina.points = static_cast<int16_t>(std::min<int64_t>(points, GetMaxBp()));

    const uint16_t newLevel = data.level;
    Broadcast(EV_CreExpChanged, this, amount, notify);
    if (newLevel == oldLevel) return 0;
    OnLevelUp(notify, flag, oldLevel, newLevel, oldStamina, stamina.points);
    return 1;
}

int16_t CGameUser::GetFullBp() {
    return static_cast<int16_t>(GetBaseBp() + (World() ? World()->GetUserLevelBp(this) : 0));
}

void CGameUser::AddUserBp(int16_t amount) {
    if (amount <= 0) return;
    stamina.points = static_cast<int16_t>(std::min(stamina.points + amount, GetMaxBp()));
    OnChangedUserBp();
}

void CGameUser::SubUserBp(int16_t amount) {
    if (amount <= 0) return;
    if (stamina.points >= GetFullBp()) stamina.lastAddTime = GetServerTime();
    stamina.points = static_cast<int16_t>(std::max(stamina.points - amount, 0));
    Broadcast(EV_UserUseBp, this, int{amount});
    OnChangedUserBp();
}

void CGameUser::OnChangedUserBp() {
    Broadcast(EV_UserChangedBp, this);
}

void CGameUser::RegenerateStamina() {
    const int missing = std::min(GetFullBp() - stamina.points, int{INT16_MAX});
    if (missing > 0) AddUserBp(static_cast<int16_t>(TakeGrownPoints(stamina.lastAddTime, _GetBpAddTime(), missing)));
}

uint8_t CGameUser::GetMaxSP(bool refreshVip) {
    if (refreshVip) UpdateVipInfo();
    const SVipInfo* level = GetVipInfo();
    return level && level->skillPointMax ? level->skillPointMax : kDefaultMaxSkillPoints;
}

void CGameUser::AddUserSP(uint8_t amount) {
    if (amount == 0) return;
    const int most = GetMaxSP(true);
    if (skillPoints.points >= most) return;
    skillPoints.points = static_cast<uint8_t>(std::min(skillPoints.points + amount, most));
    OnChangedSP();
}

void CGameUser::SubUserSP(uint8_t amount) {
    if (amount == 0) return;
    if (skillPoints.points >= GetMaxSP(true)) skillPoints.lastAddTime = GetServerTime();
    skillPoints.points -= std::min(amount, skillPoints.points);
    OnChangedSP();
}

void CGameUser::OnChangedSP() {
    Broadcast(EV_UserChangedSP, this);
}

void CGameUser::RegenerateSkillPoints() {
    const int missing = GetMaxSP(false) - skillPoints.points;
    if (missing > 0) AddUserSP(static_cast<uint8_t>(TakeGrownPoints(skillPoints.lastAddTime, GetSPAddTime(), missing)));
}

bool CGameUser::isNeedResetCount() {
    return BeginDay(stamina.purchaseDay, 0);
}

void CGameUser::CheckCrossDay() {
    if (BeginDay(days.lastReset, CROSS_DAY_HOUR)) {
        ResetDailyCounters();
        Broadcast(EV_UserCrossDay, this, kDailyCountersReset);
    }
    if (BeginDay(days.loginShop, CROSS_DAY_HOUR)) Broadcast(EV_UserCrossDay, this, kLoginShopDayChanged);
}

void CGameUser::ResetDailyCounters() {
    pveOrvik.fights = 0;
    pveOrvik.boughtFights = 0;
    lbs.boughtFights = 0;
    if (const CGsLBSMgr* duels = LBSSystem_Shared()) lbs.freeFights = static_cast<int8_t>(duels->GetDayNumber());
    orvik.boughtFights = 0;
    if (OrvikSystem_Shared()) orvik.freeFights = static_cast<int8_t>(CGsOrvikMgr::GetFreeFights());
    family.worships = 0;
    family.staminaSpent = 0;
    lottery.freeGoldDraws = GetLottery().freeGoldDraws;
    signIn.vipRewardTaken = false;
    stamina.purchases = 0;
    skillPoints.purchases = 0;
    goldHand.uses = 0;
    tower.resets = 0;
    worldBoss.fights = 0;
    worldBoss.coolDownPurchases = 0;
    profile.shareState = 0;
    explore.sharedPurchases = 0;
    explore.placePurchases = 0;
    rechargeReturn.spinsToday = 0;
    if (const CGameSystemExplore* exploration = ExploreSystem_Shared()) exploration->BeginDay(*this);

    GetActivities().CrossDay();
    if (g_bNeedClearGroupLuck) {
        for (GroupUserInfo& group : GetGroups()) group.luck = 0;
    }
    GetPond().EverydayReset();
    if (const SVipInfo* level = GetVipInfo()) {
        GetMining().plundersLeft = level->miningPlunder;
        GetMining().plundersBought = 0;
    }

    constexpr uint32_t kLongestMonth = 31;
    const uint32_t month = GetNowMonth(CROSS_DAY_HOUR);
    const bool isOfAnotherYear = signIn.lastDay != 0 && HasDayChanged(signIn.lastDay, CROSS_DAY_HOUR) &&
                                 GetNowDay(CROSS_DAY_HOUR) - signIn.lastDay > kLongestMonth;
    if (std::exchange(days.lastResetMonth, month) != month || isOfAnotherYear) signIn.monthCount = 0;
}

void CGameUser::AddKUSO(uint8_t target) {
    if (target < kChallengeTargets) kuso.finished.Set(target);
}

bool CGameUser::IsKUSOFinished(uint8_t target) const {
    // only the server sets the bit after the last one
    return target <= kChallengeTargets && kuso.finished.Test(target);
}

void CGameUser::ChangeKUSO() {
    AddKUSO(static_cast<uint8_t>(FirstUnset(kuso.finished, kChallengeTargets)));
}

void CGameUser::Add7Day(uint8_t day) {
    if (day < SevenDays::kCount) sevenDays.taken.Set(day);
}

int CGameUser::Get7DayIdx() const {
    return FirstUnset(sevenDays.taken, SevenDays::kCount);
}
