// The whole realm shares one world boss, so nobody may spoil it for the others.

#include "common/protocol/world_boss.h"

#include "common/model/user/user.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class WorldBossServerTest : public ProbeTest {};

TEST_F(WorldBossServerTest, WhoIsTooYoungForHimDoesNotCallAWeakOne) {
    const Visit visit = Enter();
    CGameUser& user = *Probe::Annika().user;
    const LineUp lineUp = {0, kNoHero, kNoHero, kNoHero, kNoHero};
    const auto askForAll = [&lineUp] {
        Ask(c2s_world_boss::kOpen);
        Ask(c2s_world_boss::kStartFight, lineUp);
        Ask(c2s_world_boss::kEndFight, INT32_MAX, INT32_MAX);
        Ask(c2s_world_boss::kUpPower, uint8_t{kPowerForGold});
        Ask(c2s_world_boss::kGetReward);
    };
    askForAll();
    user.data.level = 60;
    const int diamonds = user.data.diamonds;
    askForAll();
    EXPECT_EQ(user.worldBoss.fights, 1);
    EXPECT_EQ(user.data.diamonds, diamonds);  // the boss is alive: no reward yet
}

TEST_F(WorldBossServerTest, OthersDoNotBringTheBossDownForAWeakHero) {
    constexpr int kFights = 30;
    constexpr int32_t kScratch = 100;
    const Visit visit = Enter();
    CGameUser& user = *Probe::Annika().user;
    user.data.level = 60;
    const int diamonds = user.data.diamonds;
    for (int i = 0; i < kFights; ++i) {
        Ask(c2s_world_boss::kStartFight, LineUp{0, kNoHero, kNoHero, kNoHero, kNoHero});
        Ask(c2s_world_boss::kEndFight, kScratch, kScratch);
        clock.Pass(61'000);
    }
    EXPECT_EQ(user.worldBoss.fights, kFights);
    Ask(c2s_world_boss::kGetReward);
    EXPECT_EQ(user.data.diamonds, diamonds);  // there is none while the boss stands
}

}  // namespace
}  // namespace localserver
