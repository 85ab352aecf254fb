// The gifts of a player's first seven days, one a day.

#include "common/protocol/seven_days.h"

#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/seven_days/day_gifts.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

class SevenDays : public Feature {
    bool Start() override {
        Serve(c2s_seven_days::kTake, &SevenDays::Take);
        return true;
    }

    Reply Take(Player& player) {
        CGameUser& user = *player.user;
        const int day = user.Get7DayIdx();
        const std::optional<std::vector<SReward>> rewards =
            day < CGameUser::SevenDays::kCount && !user.IsSameDay() ? DayGift(day) : std::nullopt;
        if (!rewards) {
            SDayGift refusal;
            refusal.refused = 1;
            return Reply(s2c_seven_days::kTaken, refusal);
        }
        const bool hasHero = std::any_of(rewards->begin(), rewards->end(), [&user](const SReward& reward) {
            return reward.HeroId() != 0 && user.GetHeroes().FindHeroByIndex(reward.HeroId());
        });
        user.Add7Day(static_cast<uint8_t>(day));
        user.sevenDays.lastDay = user.days.lastReset;
        player.Send(s2c_seven_days::kTaken,
                    SDayGift{0, day, user.sevenDays.lastDay, hasHero, JoinCodes(*rewards), JoinCounts(*rewards)});
        (void)Grant(player, *rewards);
        return Reply::None();
    }
};

const FeatureEntry g_sevenDays("seven_days", Make<SevenDays>);

}  // namespace
}  // namespace localserver
