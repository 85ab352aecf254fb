// The entrance to the draws. Its mark means that one of them is free.

#include <memory>

#include "client/core/reactions.h"
#include "client/systems/lottery_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/lottery/free_draws.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

// The VIP draw isn't asked, as it has no free draws here.
bool HasFreeDraw(const CGameUser& user) {
    return HasWaitingDraw(user, kGoldLottery) || HasWaitingDraw(user, kDiamondLottery);
}

const RegisterEntrance entrance(kFuncLottery, [](SEntrance& draws) { draws.isMarked = HasFreeDraw; });

// A draw can become free just because time passes.
const RegisterReactions reactions("lottery entrance", [](CReactions& on) {
    on.Event(EVENT_LOTTERY, [] { RefreshEntrance(kFuncLottery); });
    // The tick compares with the last result and refreshes only on a change. The shared pointer
    // lets the callback write to the value, and its copies share it.
    on.EveryTick([wasMarked = std::make_shared<bool>(false)] {
        const bool isMarked = GetUser() && HasFreeDraw(*GetUser());
        if (isMarked == *wasMarked) return;
        *wasMarked = isMarked;
        RefreshEntrance(kFuncLottery);
    });
});

}  // namespace

bool HasWaitingDraw(const CGameUser& user, uint8_t kind) {
    // A draw counts as waiting only after this delay. With nextFreeTime at 1000, the mark comes at
    // 1501 and not yet at 1500. IsFreeDraw must agree as well.
    constexpr int64_t kLateSeconds = 500;
    const SUserValues::Draws& draws = kind == kGoldLottery ? user.lottery.gold : user.lottery.diamond;
    return user.IsFreeDraw(kind) && draws.nextFreeTime + kLateSeconds < GetServerTime();
}
