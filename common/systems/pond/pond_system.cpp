/*
 * Checks what a player may do at the pond and what it costs, without changing the player. Prices
 * of shells and their finds come from the script, the limits and prices of resets from the
 * player's VIP entry, and the day's progress from CUserPond. Callers have to charge the player and
 * update CUserPond themselves after a kPondOk.
 */
#include "common/systems/pond/pond_system.h"

#include <algorithm>

#include "common/data/script_config.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/protocol/pond.h"
#include "common/script/call_script.h"
#include "common/systems/pond/user_pond.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsPondMgr, CGameSystemImp, 0)

bool CGsPondMgr::Init(const qo_lib::QoIni&) {
    return true;
}

bool CGsPondMgr::CheckInPond(int userLevel) {
    return userLevel >= CGsCfg::PondLevel;
}

// Also hands the shell's data back to the caller. Pass a fresh SShellData: if the script fails,
// its currency stays 0 and the answer is kPondUnknownPrice.
EPondError CGsPondMgr::CheckRes(const CGameUser* user, int shell, SShellData& data) {
    if (!user) return kPondNoUser;
    CUserPond::GetCurShellData(shell, data);
    switch (data.currency) {
        case SShellData::kGold:
            return user->data.money < data.price ? kPondLacksGold : kPondOk;
        case SShellData::kDiamonds:
            return user->data.diamonds < data.price ? kPondLacksDiamonds : kPondOk;
        default:
            return kPondUnknownPrice;
    }
}

EPondError CGsPondMgr::CheckReset(const CGameUser* user) {
    if (!user) return kPondNoUser;
    // At shell 1 a reset would change nothing, so it is refused before the resets are counted.
    if (user->GetPond().shellIndex <= 1) return kPondAtFirstShell;
    return ResetsLeft(*user) > 0 ? kPondOk : kPondNoResetLeft;
}

EPondError CGsPondMgr::CheckBuyCount(const CGameUser* user) {
    if (!user) return kPondNoUser;
    const std::optional<int> price = ResetPrice(*user);
    if (!price) return kPondNoMoreToBuy;
    return user->data.diamonds < *price ? kPondLacksDiamonds : kPondOk;
}

int CGsPondMgr::ResetsLeft(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    // If the VIP entry allows 2 resets and 3 are used, the difference of -1 is raised to 0.
    return vip ? std::max(0, vip->pondReset - user.GetPond().resets) : 0;
}

std::optional<int> CGsPondMgr::ResetPrice(const CGameUser& user) {
    const SVipInfo* vip = user.GetVipInfo();
    const uint8_t bought = user.GetPond().purchases;
    // The number of purchases is the index of the next price. With prices 50 and 100, a player
    // with one purchase pays 100, and one with two gets nothing.
    if (!vip || bought >= vip->pondBuy.size()) return std::nullopt;
    return vip->pondBuy[bought];
}

CGsPondMgr::SFind CGsPondMgr::GetShellItem(int itemType, int userLevel, uint8_t shell) {
    SFind find;
    const bool answered = CallScript("Explore::GetShellItem script error: %s", "GetShellItem", "iii:ii", itemType,
                                     userLevel, int{shell}, &find.itemId, &find.count);
    // After a failed call a new SFind is returned, so that a partly filled one never gets out.
    return answered ? find : SFind();
}
