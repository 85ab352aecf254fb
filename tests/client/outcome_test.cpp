// The client tells the outcome of a fight after each reconnect until the servers answer.

#include "client/core/requests.h"
#include "common/protocol/mining.h"
#include "common/protocol/world_boss.h"
#include "common/world/game_system.h"
#include "common/world/world.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

class OutcomeTest : public OnlineTest {
protected:
    // The first bytes of such a request as the servers receive it. They are the same whatever its
    // fields hold.
    template <const char* kSystem, class... Fields>
    static std::string HeadOf(const SystemRequest<kSystem, Fields...>& request) {
        return Bytes(kGameSystemMessage, static_cast<int16_t>(FindSystem<CGameSystemImp>(kSystem)->GetIndex()),
                     request);
    }
};

TEST_F(OutcomeTest, OneThatTheServersHaveCountedIsAnsweredAgainAndThenForgotten) {
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    const std::string outcomes[] = {HeadOf(c2s_world_boss::kEndFight), HeadOf(c2s_mining::kPlunderFought),
                                    HeadOf(c2s_mining::kFamilyFought)};
    // Taking the packets empties the servers' list, so each call counts only those since the call
    // before. Packets of other kinds are passed over.
    const auto heard = [&] {
        size_t count = 0;
        for (const std::string& packet : servers.TakeReceived(kRole)) {
            for (const std::string& outcome : outcomes) count += packet.compare(0, outcome.size(), outcome) == 0;
        }
        return count;
    };
    Ask(c2s_world_boss::kEndFight, 1000, 1000);
    Ask(c2s_mining::kPlunderFought, SPlunderFought());
    Ask(c2s_mining::kFamilyFought, true, 0, uint64_t{1});
    // The answers must arrive before the connection drops, since they are what makes the client
    // forget an outcome.
    ASSERT_TRUE(Settle());
    EXPECT_EQ(heard(), std::size(outcomes));
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    // An outcome without an answer would have been told again after the reconnect, so 0 shows that
    // all three were answered.
    EXPECT_EQ(heard(), 0u);
}

}  // namespace
