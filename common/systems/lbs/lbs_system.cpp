/*
 * Holds the rules of the duels that both ends check. Only the two station lists are read at Init
 * and kept; the other settings are looked up at each call. The checks return the first reason that
 * applies, and callers can test the code as a truth value because kLbsOk is 0.
 */
#include "common/systems/lbs/lbs_system.h"

#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

QO_DEFINE_CLASS(CGsLBSMgr, CGameSystemImp, 0)

namespace {

const qo_lib::QoEntry& Setting(const char* key) {
    return GetSpecialSetting("LBS", key);
}

bool ReadSide(const char* key, Stations& stations) {
    const EStationsFault fault = ReadStations(Setting(key).value, stations);
    if (fault == EStationsFault::kCount) {
        qo_lib::qoLog().Error("special.ini orvikPos station count must be %d!", kLineUpSize);
    } else if (fault == EStationsFault::kNumbers) {
        qo_lib::qoLog().Error("special.ini LBS station error !");
    }
    return fault == EStationsFault::kNone;
}

}  // namespace

CGsLBSMgr* LBSSystem_Shared() {
    return FindSystem<CGsLBSMgr>(kLbsSystemName);
}

bool CGsLBSMgr::Init(const qo_lib::QoIni&) {
    // A fault on the left side ends the reading, so the right side is then neither read nor
    // logged.
    return ReadSide("LeftPos", m_left) && ReadSide("RightPos", m_right);
}

int CGsLBSMgr::GetHallLevel() {
    return Setting("enter_hall_level");
}

int CGsLBSMgr::GetLowestHeroLevel() {
    return Setting("enter_wait_level");
}

int CGsLBSMgr::GetFindLevel() {
    return Setting("find_level");
}

uint8_t CGsLBSMgr::GetDayNumber() {
    // The entry is read as an int and then narrowed, so the setting has to fit into a byte.
    return static_cast<uint8_t>(static_cast<int>(Setting("day_number")));
}

uint32_t CGsLBSMgr::GetMapId() {
    return static_cast<uint32_t>(static_cast<int>(Setting("mapid")));
}

int CGsLBSMgr::GetScore(bool won) {
    return Setting(won ? "winscrose" : "lostscrose");
}

LBSError CGsLBSMgr::CheckEnterHall(const CGameUser& user) {
    return user.GetLevel() < GetHallLevel() ? kLbsLacksLevel : kLbsOk;
}

LBSError CGsLBSMgr::CheckEnterFight(const CGameUser& user) {
    return GetFightsLeft(user) <= 0 ? kLbsNoFightLeft : kLbsOk;
}

LBSError CGsLBSMgr::CheckBuy(const CGameUser& user) {
    if (const LBSError error = CheckEnterHall(user)) return error;
    // A limit of 0 is told apart from a used-up one. The limits come before the price because
    // GetPrice returns 0 beyond its list, which would pass the diamond check.
    if (user.GetMaxLBSBuyNum() == 0) return kLbsNoPurchases;
    if (user.lbs.boughtFights >= user.GetMaxLBSBuyNum()) return kLbsNoMorePurchases;
    return user.data.diamonds < GetPrice(user) ? kLbsLacksDiamonds : kLbsOk;
}

int CGsLBSMgr::GetFightsLeft(const CGameUser& user) {
    return user.lbs.freeFights + user.lbs.boughtFights;
}

int CGsLBSMgr::GetPrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    // The number already bought is the index of the next price: with prices 10 and 20 and one
    // fight bought, the next costs 20.
    const auto next = static_cast<size_t>(user.lbs.boughtFights);
    return vip && next < vip->lbsBuy.size() ? vip->lbsBuy[next] : 0;
}
