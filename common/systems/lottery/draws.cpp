/*
 * Works out the price, the permission, the bonus and the next free time of lottery draws from the
 * settings and the user's values. Only MoveFreeDraw changes the user.
 */
#include "common/systems/lottery/draws.h"

#include "common/data/columns.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

int PriceOfDraw(const CGameUser& user, uint8_t kind, bool ten) {
    if (kind == kVipLottery) return CGsCfg::VipLotteryDiamond;
    // Only a single draw can be free; ten draws cost their full price even when a free one is due.
    if (!ten && user.IsFreeDraw(kind)) return 0;
    const SLotteryInfo prices = GetLottery();
    if (kind == kGoldLottery) return ten ? prices.goldPriceTen : prices.goldPrice;
    return ten ? prices.diamondPriceTen : prices.diamondPrice;
}

EVipLotteryError CheckVipLottery(const CGameUser& user) {
    // The level must lie above the setting: with 3, level 3 is refused and level 4 passes.
    if (user.GetVipLevel() <= CGsCfg::vipLotteryLv) return kVipLotteryVipTooLow;
    return user.data.diamonds < CGsCfg::VipLotteryDiamond ? kVipLotteryNoDiamonds : kVipLotteryAllowed;
}

std::optional<SReward> BonusOfDraw(uint8_t kind) {
    // The kind is the index here, so the order of the keys must follow the kinds' values.
    constexpr const char* kKeys[] = {"goldReward", "diamondReward", "VipReward"};
    if (kind >= std::size(kKeys)) return std::nullopt;
    const std::string& setting = GetSpecialSetting("itembox", kKeys[kind]).value;
    const std::vector<int> bonus = SplitList<int>(setting, "|");
    if (bonus.size() < 2) return std::nullopt;
    return SReward{bonus[0], bonus[1]};
}

void MoveFreeDraw(CGameUser& user, uint8_t kind, uint8_t freeGoldDraws) {
    const uint32_t now = GetServerTime();
    const SLotteryInfo waits = GetLottery();
    SUserValues::Lottery& draws = user.lottery;
    // The time moves only if it has been reached. With a wait of 300, a draw at 1000 sets 1300,
    // and a paid one at 1100 leaves that alone. Without free gold draws left, the gold time stays
    // as well.
    if (kind == kGoldLottery && freeGoldDraws > 0 && now >= draws.gold.nextFreeTime) {
        draws.gold.nextFreeTime = now + waits.goldWait;
    }
    if (kind == kDiamondLottery && now >= draws.diamond.nextFreeTime) {
        draws.diamond.nextFreeTime = now + waits.diamondWait;
    }
}
