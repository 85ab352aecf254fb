// Exploration against the local servers, without its windows.

#include "client/systems/explore_client.h"

#include "common/model/item/bags.h"
#include "common/model/user/user_events.h"
#include "engine/widgets/text.h"
#include "tests/client/stage_fight_test.h"

namespace {

using localserver::Gift;

// Each test gets a role rich enough that experience, diamonds, VIP points or stamina don't stop
// it, so a refusal comes from the rule under test.
class ExploreTest : public StageFightTest {
protected:
    static constexpr int32_t kBeach = 211;  // on an island that is always open

    // The base runs first because the gifts need its servers and role. Settle() comes after the
    // last gift, so the tests start from values that have reached the client.
    void SetUp() override {
        StageFightTest::SetUp();
        for (const Gift gift : {Gift::kExp, Gift::kDiamonds, Gift::kVipPoints})
            ASSERT_TRUE(servers.Give(kRole, gift, 100000));
        ASSERT_TRUE(servers.Give(kRole, Gift::kStamina, 500) && Settle());
        Listen(CEV_EXPLORE_AREA, &heard, &SHeard::Hear);
    }
    static SUserValues::Explore& Tickets() { return GetUser()->explore; }

    struct SHeard : qo_lib::QoObject {
        // Keeps just the latest code, so a test must read error before it sends the next demand.
        // The initial -1 shows that nothing was heard yet.
        void Hear(int code, int) { error = code; }
        int error = -1;
    } heard;
};

TEST_F(ExploreTest, AFightTakesATicketAndAWinMakesThePlaceRest) {
    const int tickets = Tickets().shared.count;
    const int fought = Plays(kBeach);
    ASSERT_GT(tickets, 2);
    ASSERT_TRUE(Enter(kBeach, kMapExplore));
    // The ticket is taken on entry, before there is a result.
    EXPECT_EQ(Tickets().shared.count, tickets - 1);
    ShowResult(0);
    Leave(SBattleMode::kLeaveToCity);
    // This fight was not won, so the place doesn't rest: its end of rest is not later than now.
    EXPECT_LE(Tickets().shared.coolDownEnd, GetServerTime());

    ASSERT_TRUE(Enter(kBeach, kMapExplore));
    clock.Pass(60'000);
    ASSERT_TRUE(servers.Drop(kRole));
    ShowResult(3);  // it is lost with the connection
    // The result was shown while the link was down. A rest that begins now shows that the win was
    // still counted after the reconnect.
    ASSERT_TRUE(AwaitOverTime(80, [] { return Tickets().shared.coolDownEnd > GetServerTime(); }) && AwaitReconnect());
    Leave();
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Tickets().shared.count, tickets - 2);
    EXPECT_EQ(Plays(kBeach), fought + 1);
    EXPECT_TRUE(Await([] { return FindWindow(kFuncExplore) != nullptr; }));
    // Sent while the place still rests, so no map may open.
    Demand(c2s_battle::kEnter, kBeach, int32_t{kMapExplore});
    EXPECT_FALSE(Map());
}

TEST_F(ExploreTest, NobodyLandsWhereTheFogIs) {
    CGameSystemExplore_Clt& system = *SysExplore_Clt();
    system.SenderOpen(0);
    ASSERT_TRUE(Settle());
    for (const uint32_t area : {1u, 2u, 3u}) {
        const bool isOpen = system.IsOpen(0, static_cast<int>(area));
        // The answer to this demand sets heard.error, which is compared with what the client
        // itself believes about the area.
        system.SenderInBattle(area, 0);
        ASSERT_TRUE(Settle());
        EXPECT_EQ(heard.error, isOpen ? kAreaOpen : kAreaClosed) << area;
        system.SenderSaveLineup({0, 1, 2, kNoHero, kNoHero});
        // Area 1 gives place 211, which is kBeach, area 2 gives 221 and area 3 gives 231.
        BattleSystem()->EnterBattle(static_cast<int32_t>(201 + area * 10), kMapExplore, {});
        ASSERT_TRUE(Settle());
        EXPECT_EQ(Map() != nullptr, isOpen) << area;
        MapSystem()->Leave();
    }
}

TEST_F(ExploreTest, ANewDayReachesTheOpenWindow) {
    constexpr int kLeft = 1020;
    SysExplore_Clt()->SenderInBattle(1, 0);
    ASSERT_TRUE(Settle() && FindWindow(kFuncExplorePlace));
    const auto& left = *FindWindow(kFuncExplorePlace)->Find<engine::Text>(kLeft);
    // Changed on the client alone; the label follows at the broadcast, not at the assignment.
    Tickets().shared.count = 0;
    Broadcast(CEV_EXPLORE_TICKETS);
    EXPECT_EQ(left.GetText(), "0");
    GetUser()->ResetDailyCounters();
    Broadcast(EV_UserCrossDay, GetUser(), kDailyCountersReset);
    EXPECT_EQ(left.GetText(), std::to_string(Tickets().shared.count));
}

TEST_F(ExploreTest, SweepsUseTheTicketsUpAndMoreAreBoughtOnce) {
    ASSERT_TRUE(servers.Give(kRole, Gift::kItem, 20, 2101) && Win(kBeach, 3, kMapExplore));
    const int money = GetUser()->data.money;
    // Ten sweeps may be more than the tickets allow; the count must end at exactly 0.
    ASSERT_EQ(BattleSystem()->SendExploreRaid(kBeach, 10), kBattleOk);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Tickets().shared.count, 0);
    EXPECT_GT(GetUser()->data.money, money);

    const int diamonds = GetUser()->data.diamonds;
    SysExplore_Clt()->OnExploreBuy(0);
    // Sent before the first purchase is answered. Just one may count: 0 + 3 tickets, and one
    // purchase.
    SysExplore_Clt()->OnExploreBuy(0);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Tickets().shared.count, 3);
    EXPECT_EQ(Tickets().sharedPurchases, 1);
    const int left = GetUser()->data.diamonds;
    EXPECT_LT(left, diamonds);

    // A reference, so the count read after Settle() is the current one, while free keeps the old
    // number.
    CExplorSD& vault = GetUser()->GetExploreSD()[0];
    const int free = vault.GetCount(0);
    SysExplore_Clt()->SenderSD_Buy(0, 0, 7);  // the player has free ones
    ASSERT_TRUE(Settle());
    EXPECT_EQ(vault.GetCount(0), free);
    EXPECT_EQ(GetUser()->data.diamonds, left);
}

}  // namespace
