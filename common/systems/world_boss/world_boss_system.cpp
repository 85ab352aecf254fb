/*
 * Tells when the world boss can be fought, which day it belongs to, and whether a player may
 * enter, fight or buy something. Init must run first: it reads the opening times and parses the
 * two price formulas that the other methods use. Times of day are seconds since midnight and are
 * compared with the server's clock. The checks change nothing, so the caller takes the payment and
 * counts the purchase.
 */
#include "common/systems/world_boss/world_boss_system.h"

#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/data/world_boss_tables.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/protocol/world_boss.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/time.h"

using qo_lib::QoTime;

QO_DEFINE_CLASS(CGsWorldBossMgr, CGameSystemImp, 0)

namespace {

constexpr char kSection[] = "worldboss";
constexpr uint32_t kDay = 24 * 3600;

QoTime TimeAt(uint32_t serverTime) {
    return QoTime(static_cast<time_t>(serverTime));
}

uint32_t SecondOfDay() {
    const QoTime now = TimeAt(GetServerTime());
    return static_cast<uint32_t>(now.hour * 3600 + now.minute * 60 + now.second);
}

// The setting is in minutes since midnight: 1230 becomes 73800, which is 20:30.
uint32_t ReadMinute(const char* key) {
    return static_cast<uint32_t>(GetSpecialSetting(kSection, key)) * 60;
}

qo_lib::QoExpr* ReadFormula(const char* key) {
    return GameExpr()->AnalyseExpr(GetSpecialSetting(kSection, key).value.c_str());
}

}  // namespace

CGsWorldBossMgr* WorldBossSystem_Shared() {
    return FindSystem<CGsWorldBossMgr>(kWorldBossSystemName);
}

bool CGsWorldBossMgr::Init(const qo_lib::QoIni&) {
    m_start = ReadMinute("starttime");
    m_end = ReadMinute("endtime");
    m_powerGold = ReadFormula("uppowergold");
    m_powerDiamonds = ReadFormula("uppowerdiamond");
    return true;
}

// The end itself is already closed. With a start of 73800 and an end of 75600, 72000 gives closed
// for 1800, 74000 open for 1600, and 80000 closed for 73800 + 86400 - 80000 = 80200. This needs a
// start before the end on the same day.
CGsWorldBossMgr::SShowTime CGsWorldBossMgr::GetShowTime() const {
    const uint32_t now = SecondOfDay();
    if (now < m_start) return {false, m_start - now};
    if (now < m_end) return {true, m_end - now};
    return {false, m_start + kDay - now};
}

// Server time less the second of the day is midnight. At the exact start the answer is tomorrow's.
uint32_t CGsWorldBossMgr::GetNextStart() const {
    const uint32_t now = SecondOfDay();
    return GetServerTime() - now + m_start + (now < m_start ? 0 : kDay);
}

// Subtracting the start makes the boss's day change at the opening time and not at midnight. With
// 366 days to a year, no two days share a number, but numbers can be skipped at New Year, so a
// difference is not a count of days.
uint32_t CGsWorldBossMgr::GetBossDay() const {
    const QoTime day = TimeAt(GetServerTime() - m_start);
    return static_cast<uint32_t>(day.year * kDaysOfYear + day.dayOfYear);
}

const SWorldBossInfo* CGsWorldBossMgr::GetBoss() const {
    return ResFindWoldBossInfo(static_cast<int>(m_start));
}

// Shifted like GetBossDay, so after midnight it is still the weekday of the last opening.
uint8_t CGsWorldBossMgr::GetBossWeekday() const {
    return static_cast<uint8_t>(TimeAt(GetServerTime() - m_start).weekday);
}

int CGsWorldBossMgr::GetEnterLevel() {
    return GetSpecialSetting(kSection, "enter_level");
}
int CGsWorldBossMgr::GetLowestHeroLevel() {
    return GetSpecialSetting(kSection, "enter_hero_level");
}
uint32_t CGsWorldBossMgr::GetCoolTime() {
    return static_cast<uint32_t>(GetSpecialSetting(kSection, "cooltime"));
}

EWorldBossError CGsWorldBossMgr::CheckEnter(const CGameUser& user) const {
    return user.GetLevel() < GetEnterLevel() ? kWorldBossLowLevel : kWorldBossOk;
}

// A fight is allowed from the very second of nextFightTime.
EWorldBossError CGsWorldBossMgr::CheckFight(const CGameUser& user) const {
    return user.worldBoss.nextFightTime > GetServerTime() ? kWorldBossCooling : kWorldBossOk;
}

// The purchases are checked before the price, because CoolTimePrice answers 0 when none is left
// and anyone could pay that.
EWorldBossError CGsWorldBossMgr::CheckCoolTime(const CGameUser& user) const {
    const SVipInfo* vip = user.GetVipInfo();
    if (!vip || vip->worldBossCd.empty()) return kWorldBossNoPurchases;
    if (user.worldBoss.coolDownPurchases >= vip->worldBossCd.size()) return kWorldBossNoMorePurchases;
    return user.data.diamonds < CoolTimePrice(user) ? kWorldBossLacksDiamonds : kWorldBossOk;
}

EWorldBossError CGsWorldBossMgr::CheckUpPowerGold(CGameUser& user) const {
    return user.data.money < PowerGold(user) ? kWorldBossLacksGold : kWorldBossOk;
}

EWorldBossError CGsWorldBossMgr::CheckUpPowerDiamond(CGameUser& user) const {
    return user.data.diamonds < PowerDiamonds(user) ? kWorldBossLacksDiamonds : kWorldBossOk;
}

// The purchases already made are the index of the next price. Here 0 can mean that there is
// nothing to buy.
int CGsWorldBossMgr::CoolTimePrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    const size_t purchases = user.worldBoss.coolDownPurchases;
    return vip && purchases < vip->worldBossCd.size() ? vip->worldBossCd[purchases] : 0;
}

// The formula is evaluated for this player at each call, so a price shown earlier may no longer
// hold once the player has changed.
int CGsWorldBossMgr::PowerGold(CGameUser& user) const {
    return GameExpr()->GetExprInteger(m_powerGold, SExprContent(&user));
}

int CGsWorldBossMgr::PowerDiamonds(CGameUser& user) const {
    return GameExpr()->GetExprInteger(m_powerDiamonds, SExprContent(&user));
}
