/*
 * Turns an error code of the world boss into a message. The two codes about purchases go to
 * ShowVipTip, which may lead on to the recharge window; the others are looked up in kErrors.
 * ShowVipTip reads the user's VIP level unchecked, so ShowWorldBossError makes sure first that
 * there is a user.
 */
#include "client/ui/modes/world_boss/errors.h"

#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/vip_limit.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/systems/world_boss/world_boss_system.h"
#include "common/world/game_host.h"

namespace {

const SError kErrors[] = {
    {kWorldBossLowLevel, "WORLDBOSS_NOT_LEVEL"},
    {kWorldBossCooling, "WORLDBOSS_NOT_COOL"},
    {kWorldBossLacksDiamonds, "WORLDBOSS_NOT_DIAMOND"},
    {kWorldBossLacksGold, "WORLDBOSS_NOT_GOLD"},
};

// Why the heroes' rest cannot be bought off. A higher VIP level may allow more of it.
void ShowVipTip(bool isUsedUp) {
    const std::string tip = VipLimitText(EVipThing::kWorldBoss, isUsedUp ? EVipLimit::kUsedUp : EVipLimit::kNone);
    if (tip.empty()) return;
    // With the limit used up at level 3, this looks for an entry for level 4. If there is one, the
    // tip becomes a question that leads to recharging; at the highest level it stays a plain tip.
    const bool hasMore = isUsedUp && ResFindVipInof(static_cast<uint8_t>(GetUser()->GetVipLevel() + 1));
    if (!hasMore) return ShowTip(tip);
    Confirm(
        Windows(), tip, [] { Enter(kFuncRecharge); }, "UI_GOTO_VIP");
}

}  // namespace

void ShowWorldBossError(int error) {
    if (!GetUser()) return;
    if (error == kWorldBossNoMorePurchases || error == kWorldBossNoPurchases) {
        return ShowVipTip(error == kWorldBossNoMorePurchases);
    }
    ShowErrorOf(kErrors, error, CGsWorldBossMgr::GetEnterLevel());
}
