/*
 * Decides what a player may do in the mining hall, and works out what a mine has yielded. The
 * checks stop at the first broken rule and return its error; kMiningOk is 0, so a caller can test
 * the result like a flag and pass an error on. Init must run before CheckOpenMining, because the
 * list of working times is empty until then and every level index would be refused. The static
 * methods need no instance and read their settings anew on each call. ComputeReward is the one
 * that changes what it is given.
 */
#include "common/systems/mining/mining_system.h"

#include <algorithm>

#include "common/data/columns.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/mining.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

QO_DEFINE_CLASS(CGsMiningMgr, CGameSystemImp, 0)

namespace {

double Setting(const char* key) {
    return GetSpecialSetting("mining", key);
}

}  // namespace

CGsMiningMgr* MiningSystem_Shared() {
    return FindSystem<CGsMiningMgr>(kMiningSystemName);
}

// Fails when the family mine kinds can't be read; m_familyKinds then keeps its defaults, while the
// working times are already set.
bool CGsMiningMgr::Init(const qo_lib::QoIni&) {
    m_workMinutes = SplitList<int>(GetSpecialSetting("mining", "mining_level").value, "|");
    const std::optional<FamilyMineKinds> kinds = ReadFamilyMineKinds();
    if (kinds) m_familyKinds = *kinds;
    return kinds.has_value();
}

// The setting is a percentage: 30 gives 0.3.
double CGsMiningMgr::GetPlunderRate() {
    return Setting("plunderRate") / 100;
}

EMiningError CGsMiningMgr::CheckEnterHall(const CGameUser& user) {
    return user.GetLevel() < Setting("enter_hall_level") ? kMiningLacksLevel : kMiningOk;
}

EMiningError CGsMiningMgr::CheckOpenMining(const CGameUser& user, int kind, int levelIndex) const {
    if (const EMiningError error = CheckEnterHall(user)) return error;
    if (kind < CGsMiningInfoOne::kGold || kind > CGsMiningInfoOne::kItems) return kMiningNoSuchKind;
    if (levelIndex < 0 || levelIndex >= static_cast<int>(m_workMinutes.size())) return kMiningNoSuchTime;
    const auto& mines = user.GetMining().mines;
    // A mine takes up its slot while endTime is not 0, even when that time has passed. OpenMining
    // looks for id 0 instead, so both fields must be set and cleared together.
    const bool isFull = std::all_of(mines.begin(), mines.end(), [](const auto& mine) { return mine.endTime != 0; });
    return isFull ? kMiningMinesFull : kMiningOk;
}

EMiningError CGsMiningMgr::CheckHeroState(const CGameUser& user, const LineUp& heroes) {
    // The empty mine lists no working heroes, so a hero who works in any mine counts as busy.
    return CheckHeroState(user, {}, heroes);
}

EMiningError CGsMiningMgr::CheckHeroState(const CGameUser& user, const CGsMiningInfoOne& mine, const LineUp& heroes) {
    for (const int32_t slot : heroes) {
        const CGameNpc* hero = user.GetHeroes().GetHero(slot);
        if (!hero || hero->stayState == kStayFree) continue;
        // The hero's state tells that he mines but not where, so the mine's own slots decide. A
        // slot without a hero passes.
        const bool isHere = std::find(mine.heroSlots.begin(), mine.heroSlots.end(), slot) != mine.heroSlots.end();
        if (hero->stayState != kStayMining || !isHere) return kMiningHeroIsBusy;
    }
    return kMiningOk;
}

int CGsMiningMgr::GetPlundersLeft(const CGameUser& user) {
    const CUserMiningInfo& mining = user.GetMining();
    const int perPurchase = GetSpecialSetting("mining", "piunder_buy_count");
    // With 2 left, 1 purchase and 5 plunders per purchase this gives 7.
    return mining.plundersLeft + mining.plundersBought * perPurchase;
}

EMiningError CGsMiningMgr::CheckCanPlunder(const CGameUser& user) {
    if (const EMiningError error = CheckEnterHall(user)) return error;
    if (GetPlundersLeft(user) <= 0) return kMiningNoPlunderLeft;
    // A raid that ends this very second still runs; an endTime of 0, without a raid, counts as
    // ended.
    return user.GetMining().plunder.endTime < GetServerTime() ? kMiningPlunderEnded : kMiningOk;
}

EMiningError CGsMiningMgr::CheckCanBuy(const CGameUser& user) {
    if (const EMiningError error = CheckEnterHall(user)) return error;
    const SVipInfo* vip = user.GetVipInfo();
    if (!vip || vip->miningBuy.empty()) return kMiningVipTooLow;
    // The list holds one price per purchase, so its length is also the limit.
    const bool isLeft = user.GetMining().plundersBought < static_cast<int>(vip->miningBuy.size());
    return isLeft ? kMiningOk : kMiningNoPurchaseLeft;
}

int CGsMiningMgr::GetNeedBuyGold(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    if (!vip || vip->miningBuy.empty()) return 0;
    const int last = static_cast<int>(vip->miningBuy.size()) - 1;
    // Past the last purchase the last price is repeated: with 3 prices and 5 purchases the index
    // is 2. Whether one may still buy is for CheckCanBuy to say.
    return vip->miningBuy[std::clamp<int>(user.GetMining().plundersBought, 0, last)];
}

// Adds the yield since lastRewardTime, so it can be called at any time and as often as wanted. A
// strength of 100 at 0.5 each and a base of 10 yield 60 an hour, thus 30 for 1800 seconds.
void CGsMiningMgr::ComputeReward(CGsMiningInfoOne& mine) {
    const uint32_t end = std::min(mine.endTime, GetServerTime());
    // Also keeps the unsigned subtraction below from wrapping round. An empty mine, with endTime
    // 0, stops here.
    if (mine.lastRewardTime >= end) return;
    const double hours = (end - mine.lastRewardTime) / 3600.0;
    const auto yield = [&](const char* forStrength, const char* low) {
        return (Setting(forStrength) * mine.strength + Setting(low)) * hours;
    };
    if (mine.kind == CGsMiningInfoOne::kGold) mine.reward += yield("miningMoney", "miningMoneylow");
    if (mine.kind == CGsMiningInfoOne::kItems) mine.reward += yield("miningItem", "miningItemlow");
    mine.diamonds += static_cast<float>(yield("miningDiamond", "miningDiamondlow"));
    // Without this step the next call would pay for the same hours again.
    mine.lastRewardTime = end;
}
