// The way to the draws. Its mark says that one is free.

#include <algorithm>

#include "client/ui/framework/entrances.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

bool HasFreeDraw(const CGameUser& user) {
    constexpr int64_t kLateSeconds = 500;
    return std::min(user.lottery.gold.nextFreeTime, user.lottery.diamond.nextFreeTime) + kLateSeconds < GetServerTime();
}

const RegisterEntrance entrance(kFuncLottery, [](SEntrance& draws) { draws.isMarked = HasFreeDraw; });

}  // namespace
