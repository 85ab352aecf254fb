/*
 * Blocks more players than the list can hold, then checks which of them remain and what is stored
 * about them. The people come from the realm's own list for the area, with a repeated entry and an
 * unknown id added at its end.
 */
#include "common/protocol/block_list.h"
#include "common/model/user/user.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

using BlockListTest = ProbeTest;

TEST_F(BlockListTest, ItHoldsTheLatestFiftyAsTheServersKnowThem) {
    constexpr int kPlayers = 20;
    Enter();
    const Realm& realm = Probe::running->GetRealm();
    for (int i = 0; i < kPlayers; ++i) {
        const std::string name = std::string("Player") + static_cast<char>('a' + i);
        ASSERT_TRUE(servers.AddAccount(name, kPassword) && servers.AddRole(name, 1, name));
    }
    std::vector<RoleSummary> people = realm.people.All(Probe::Annika().area);
    people.push_back(people.back());   // once more, which changes nothing
    people.emplace_back().id = 12345;  // an id without a player
    const auto& blocked = Probe::Annika().user->chat.blocked;
    for (const RoleSummary& other : people) {
        // The request lies about name, picture and level, so the comparison below passes only if
        // the servers use what they know themselves.
        Ask(c2s_block_list::kBlock, SUserValues::BlockedPlayer{other.id, "Grim", "grim.png", 7});
    }
    ASSERT_EQ(blocked.size(), 50u);
    for (const auto& player : blocked) {
        // An unknown id such as 12345 would make value() throw here, which fails the test.
        const RoleSummary known = realm.people.Find(player.id).value();
        EXPECT_NE(player.id, Probe::Annika().roleId);
        EXPECT_EQ(std::pair(player.name, int{player.level}), std::pair(known.name, known.level));
    }
    // New entries go to the back and the oldest drop off the front, which leaves the seventh of
    // the people as the first.
    EXPECT_EQ(blocked.front().id, people[6].id);
}

}  // namespace
}  // namespace localserver
