/*
 * Answers whether a player may enter, search, buy a fight, end the cool-down or fight, and what is
 * left to them today. Each check but CheckEnter begins with that level check, and returns the
 * first obstacle it meets. The methods only read the user, the settings and the VIP row; charging
 * diamonds and counting fights is left to the callers.
 */
#include "common/systems/pve_orvik/pve_orvik_system.h"

#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/protocol/pve_orvik.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

QO_DEFINE_CLASS(CGsPveOrvikMgr, CGameSystemImp, 0)

CGsPveOrvikMgr* PveOrvikSystem_Shared() {
    return FindSystem<CGsPveOrvikMgr>(kPveOrvikSystemName);
}

bool CGsPveOrvikMgr::Init(const qo_lib::QoIni&) {
    return true;
}

int CGsPveOrvikMgr::Setting(const char* key) {
    return GetSpecialSetting("pveorvik", key);
}

PveOrvikError CGsPveOrvikMgr::CheckEnter(const CGameUser& user) {
    return user.GetLevel() < Setting("enter_hall_level") ? kPveOrvikLacksLevel : kPveOrvikOk;
}

PveOrvikError CGsPveOrvikMgr::CheckSearch(const CGameUser& user) {
    if (const PveOrvikError error = CheckEnter(user)) return error;
    return user.data.diamonds < Setting("search_cost") ? kPveOrvikLacksDiamonds : kPveOrvikOk;
}

PveOrvikError CGsPveOrvikMgr::CheckBuyNum(const CGameUser& user) {
    if (const PveOrvikError error = CheckEnter(user)) return error;
    // The count must be tested before the price: with no purchase left, GetFightPrice returns 0,
    // which everyone could pay.
    if (user.pveOrvik.boughtFights >= GetPurchasesAllowed(user)) return kPveOrvikNoPurchaseLeft;
    return user.data.diamonds < GetFightPrice(user) ? kPveOrvikLacksDiamonds : kPveOrvikOk;
}

PveOrvikError CGsPveOrvikMgr::CheckCanCool(const CGameUser& user) {
    if (const PveOrvikError error = CheckEnter(user)) return error;
    return user.data.diamonds < Setting("cool_cost") ? kPveOrvikLacksDiamonds : kPveOrvikOk;
}

PveOrvikError CGsPveOrvikMgr::CheckCanFight(const CGameUser& user) {
    if (const PveOrvikError error = CheckEnter(user)) return error;
    // The cool-down is over in the second of coolDownEnd itself.
    if (GetServerTime() < user.pveOrvik.coolDownEnd) return kPveOrvikCooling;
    return GetFightsLeft(user) <= 0 ? kPveOrvikNoFightLeft : kPveOrvikOk;
}

int CGsPveOrvikMgr::GetFightsLeft(const CGameUser& user) {
    // With 5 a day, 2 bought and 4 fought, 3 are left. If the setting drops to 1, the result is
    // -1, so test for <= 0 and not for 0.
    return Setting("day_number") + user.pveOrvik.boughtFights - user.pveOrvik.fights;
}

int CGsPveOrvikMgr::GetFightPrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    const int bought = user.pveOrvik.boughtFights;
    // An allowance above 0 proves that vip isn't null, so the range test guards the pointer as
    // well as the index. With three prices, the third purchase (bought is 2) costs pveOrvikBuy[2];
    // after it the price is 0.
    return bought >= 0 && bought < GetPurchasesAllowed(user) ? vip->pveOrvikBuy[bought] : 0;
}

int CGsPveOrvikMgr::GetPurchasesAllowed(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    return vip ? static_cast<int>(vip->pveOrvikBuy.size()) : 0;
}
