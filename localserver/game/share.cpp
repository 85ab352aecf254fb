// A player who shares the game with friends gets a reward once a day.

#include "common/protocol/share.h"

#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

const std::vector<SReward> kThanks = {{kRewardDiamonds, 20}, {2101, 2}};

class Share : public Feature {
    bool Start() override {
        Serve(c2s_share::kShare, &Share::Tell);
        return true;
    }

    // The first request of the day announces it, the second brings the reward.
    Reply Tell(Player& player, const SShare& share) {
        if (share.kind) return Reply(s2c_share::kTold, *share.kind);
        uint8_t& state = player.user->profile.shareState;
        const uint8_t before = state;
        if (state != kShareRewarded) ++state;
        player.Send(s2c_share::kState, SShareState{before, state, JoinCodes(kThanks), JoinCounts(kThanks)});
        if (before != kShared) return Reply::None();
        (void)Grant(player, kThanks);
        return Reply::None();
    }
};

const FeatureEntry g_share("share", Make<Share>);

}  // namespace
}  // namespace localserver
