#include "localserver/realm/false_future.h"

#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class FalseFutureTest : public ProbeTest {};

TEST_F(FalseFutureTest, AClockThatWasAYearAheadBlocksNobody) {
    Visit visit = Enter();
    const auto waits = [] {
        CGameUser& user = *Probe::Annika().user;
        CUserMiningInfo& mining = user.GetMining();
        return std::vector<uint32_t*>{
            &user.lottery.gold.nextFreeTime,  &user.lottery.diamond.nextFreeTime, &user.pveOrvik.coolDownEnd,
            &user.explore.shared.coolDownEnd, &user.family.rejoinTimes[7],        &mining.familyFightCoolDownEnd,
            &mining.mines[0].endTime,         &mining.mines[0].lastRewardTime,
        };
    };
    constexpr uint32_t kYear = 365 * 24 * 3600;
    for (uint32_t* time : waits()) *time = GetServerTime() + kYear;
    ASSERT_TRUE(Start());
    visit = Enter();
    for (size_t i = 0; i < waits().size(); ++i) EXPECT_LE(*waits()[i], GetServerTime()) << i;

    uint32_t soon = GetServerTime() + 20;
    EndFalseFuture(soon, 30);
    EXPECT_EQ(soon, GetServerTime() + 20);
}

}  // namespace
}  // namespace localserver
