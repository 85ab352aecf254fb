// A player who sends requests that the client never would. They are generated from what the features serve, so a new
// request is tested without any change here.

#include "localserver/areas.h"
#include "tests/common/dice.h"
#include "tests/localserver/servers_test.h"

namespace {

class DamagedRequestsTest : public ServersTest, public testing::WithParamInterface<unsigned> {};

TEST_P(DamagedRequestsTest, LeaveARoleThatCanBeLoaded) {
    Dice dice(GetParam());
    const int16_t server = GetParam() % 2 == 1 ? localserver::kVeteransServer : 2;
    ASSERT_TRUE(servers.AddRole("annika", server, "Mallory"));
    const Visit mallory = Enter("annika", server);
    const uint64_t role = servers.FindPlayer("Mallory")->roleId;
    const std::vector<std::string> heads = servers.RequestHeads("Mallory");
    ASSERT_FALSE(heads.empty());

    for (int round = 0; round < 30; ++round) {
        for (const std::string& head : heads) {
            const std::string fields[] = {Bytes(role),   Bytes(dice.Below(4)), Bytes(101),   Bytes("text"),
                                          dice.Noise(1), dice.Noise(2),        dice.Noise(4)};
            std::string payload;
            for (int count = dice.Below(6); count > 0; --count) payload += dice.Among(fields);
            if (dice.OneIn(2)) payload += std::string(dice.Below(40), 0);  // these read as the rest of any payload
            mallory.peer->SayBytes(head + (dice.OneIn(4) ? dice.Damage(payload) : payload));
            Tick();
        }
    }
    Until([&] { return mallory.peer->HasNews(); });
    ASSERT_TRUE(Start());
    Enter("annika", server);
}

INSTANTIATE_TEST_SUITE_P(Seed, DamagedRequestsTest, testing::ValuesIn(Seeds(2)), testing::PrintToStringParamName());

}  // namespace
