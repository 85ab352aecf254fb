// The golden hand turns diamonds into gold, and now and then into several times as much.

#include "common/protocol/golden_hand.h"

#include <algorithm>

#include "common/data/income_tables.h"
#include "common/data/resources.h"
#include "common/data/vip_table.h"
#include "common/model/arithmetic.h"
#include "common/model/user/user.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

// Draws a lot and takes the first rate whose cumulative weight reaches it, so the rates must stand
// in rising order of that weight. With cumulative weights of 70, 90 and 100, a lot of 75 passes
// over the first rate and takes the second. Without a level, weights or a matching rate the gold
// isn't multiplied.
uint8_t DrawMultiplier(const SVipInfo* level) {
    if (!level || level->handWeightTotal <= 0) return 1;
    const int lot = RandomNumber(1, level->handWeightTotal);
    const auto drawn = std::find_if(level->handRates.begin(), level->handRates.end(),
                                    [lot](const SVipInfo::SHandRate& rate) { return rate.cumulativeWeight >= lot; });
    return drawn == level->handRates.end() ? 1 : drawn->multiplier;
}

class GoldenHand : public Feature {
    bool Start() override {
        Serve(c2s_golden_hand::kUse, &GoldenHand::Use);
        Serve(c2s_golden_hand::kUseSeveral, &GoldenHand::UseSeveral);
        return true;
    }

    Reply Use(Player& player) {
        const EGoldHandResult result = player.user->CheckGoldHand();
        if (result == kGoldHandAllowed) Turn(player, 1);
        return Reply(s2c_golden_hand::kUsed, result);
    }

    Reply UseSeveral(Player& player) {
        int uses = 0;
        int cost = 0;
        // The check fills in the number of uses. Its cost isn't needed here, because Turn takes
        // the price of each use from that use's own row.
        if (player.user->CheckMoreHand(uses, cost, nullptr) != kGoldHandAllowed) {
            return Refuse(player, "MSG_OFFER_CHANGED", Reply(s2c_golden_hand::kUsedSeveral, SHandUses{}));
        }
        return Reply(s2c_golden_hand::kUsedSeveral, Turn(player, uses));
    }

    // The multipliers, that of the last use first. The checks have seen a row for each use.
    static std::vector<uint8_t> Turn(Player& player, int uses) {
        CGameUser& user = *player.user;
        std::vector<uint8_t> multipliers;
        int64_t gold = 0;
        for (int i = 0; i < uses; ++i) {
            // The counter goes up first, so a player with 3 uses behind him pays by row 4 next.
            // The row is dereferenced as it comes, so a caller must run its check before Turn.
            const SGoldHand& row = *ResFindGoldHand(++user.goldHand.uses);
            multipliers.insert(multipliers.begin(), DrawMultiplier(user.GetVipInfo()));
            gold += int64_t{row.gold} * multipliers.front();
            user.RemoveDiamond(row.diamonds);
        }
        // The sum is kept in 64 bits and brought into range once, after the last use.
        user.AddMoney(Saturate(gold));
        Count(player, Deed::kGoldHand, 0, uses);
        return multipliers;
    }
};

const FeatureEntry g_goldenHand("golden_hand", Make<GoldenHand>);

}  // namespace
}  // namespace localserver
