// Draws, golden hand and wheel against the local servers: after each both ends must know the same player.

#include "client/core/requests.h"
#include "client/systems/golden_hand_client.h"
#include "client/systems/lottery_client.h"
#include "client/systems/recharge_return_client.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/user/whole_form.h"
#include "common/protocol/recharge_return.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

// Draws prizes through the client's own systems and checks after each step, with ExpectSame, that
// client and server hold the same player and that no reply is still awaited. Log keeps the prizes
// of the latest draw event, replacing the earlier ones, so a test has to look at them before it
// draws again. Prices and waits are read from the loaded rules, so the expected sums follow the
// tables.
class DrawsTest : public OnlineTest {
protected:
    struct Log : qo_lib::QoObject {
        Log() { Listen(EVENT_LOTTERY, this, &Log::Hear); }
        void Hear(uint8_t, const std::vector<SLotteryItem>* drawn) { prizes = *drawn; }
        std::vector<SLotteryItem> prizes;
    };

    void SetUp() override {
        // A failed ASSERT in the base SetUp returns from that function alone. This wrapper stops
        // here too, instead of logging in on a broken setup.
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }

    void ExpectSame(const char* after) {
        SCOPED_TRACE(after);
        ASSERT_TRUE(Settle());
        EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
        EXPECT_TRUE(WholeForm(*GetUser()) == servers.WholeUser(kRole));
        EXPECT_EQ(GetUser()->data.diamonds, Player().diamonds);
    }
    int HeroesAmong(const std::vector<SLotteryItem>& prizes) const {
        return static_cast<int>(
            std::count_if(prizes.begin(), prizes.end(), [](auto& prize) { return prize.HeroId(); }));
    }

    Log log;
};

TEST_F(DrawsTest, OnlyDueSingleDrawsAreFreeAndEachTenForDiamondsHasAHero) {
    const SLotteryInfo rules = GetLottery();
    SUserValues::Lottery& draws = GetUser()->lottery;
    const int money = GetUser()->data.money;
    const int diamonds = GetUser()->data.diamonds;

    App()->Clocks().SetServerTime(GetServerTime() - 1);  // a phone's clock is always a little late
    ASSERT_EQ(Lottery()->SenderLottery(kGoldLottery, false), kLotteryAllowed);
    ExpectSame("a free draw for gold");
    EXPECT_EQ(GetUser()->data.money, money);
    // The free draw uses up one of the day's draws and starts the wait. That is why the next draw,
    // a moment later, costs goldPrice and leaves this count as it is.
    EXPECT_EQ(draws.freeGoldDraws, rules.freeGoldDraws - 1);
    EXPECT_EQ(draws.gold.nextFreeTime, GetServerTime() + rules.goldWait);
    EXPECT_EQ(log.prizes.size(), 1u);

    ASSERT_EQ(Lottery()->SenderLottery(kGoldLottery, false), kLotteryAllowed);
    ExpectSame("a draw for gold");
    EXPECT_EQ(GetUser()->data.money, money - rules.goldPrice);
    EXPECT_EQ(draws.freeGoldDraws, rules.freeGoldDraws - 1);

    ASSERT_EQ(Lottery()->SenderLottery(kDiamondLottery, false), kLotteryAllowed);
    ExpectSame("a free draw for diamonds");
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);
    EXPECT_EQ(HeroesAmong(log.prizes), 1);
    // Kept to show that ten draws for diamonds, which are paid for, do not push back the next free
    // single draw.
    const uint32_t nextFree = draws.diamond.nextFreeTime;
    for (int i = 1; i <= 3; ++i) {
        ASSERT_EQ(Lottery()->SenderLottery(kDiamondLottery, true), kLotteryAllowed);
        ExpectSame("ten draws for diamonds");
        EXPECT_EQ(GetUser()->data.diamonds, diamonds - i * rules.diamondPriceTen);
        EXPECT_EQ(log.prizes.size(), 10u);
        EXPECT_GE(HeroesAmong(log.prizes), 1);
    }
    EXPECT_EQ(draws.diamond.nextFreeTime, nextFree);
}

TEST_F(DrawsTest, AVipDrawBringsAHeroWhomThePlayerHasSeen) {
    // The required level is set to just what the player has, and the draw is still refused: the
    // player's level must be above it. The old value goes back before the servers are used again.
    const int level = std::exchange(CGsCfg::vipLotteryLv, GetUser()->GetVipLevel());
    EXPECT_EQ(Lottery()->SendVipLottery(), kVipLotteryVipTooLow);
    CGsCfg::vipLotteryLv = level;
    servers.Give(kRole, localserver::Gift::kVipPoints, 20000);
    Settle();
    // A copy, so the prize is later compared with the heroes whom the player was shown at this
    // moment.
    const SVipPeriod seen = Lottery()->VipPeriod();
    const int diamonds = GetUser()->data.diamonds;

    // The request names the period that the player saw. When that has passed the server refuses,
    // so nobody pays for heroes no longer on offer.
    const auto yesterday = static_cast<uint16_t>(seen.number - 1);
    Ask(c2s_lottery::kVipDraw, yesterday);
    ExpectSame("a draw for heroes who have gone");
    EXPECT_EQ(GetUser()->data.diamonds, diamonds);

    ASSERT_EQ(Lottery()->SendVipLottery(), kVipLotteryAllowed);
    ExpectSame("a VIP draw");
    EXPECT_EQ(GetUser()->data.diamonds, diamonds - CGsCfg::VipLotteryDiamond);
    ASSERT_EQ(log.prizes.size(), 6u);
    // The last of the six prizes is the hero, who must stand exactly once among those shown.
    EXPECT_EQ(std::count(seen.heroes.begin(), seen.heroes.end(), log.prizes.back().HeroId()), 1);
}

TEST_F(DrawsTest, ADrawSurvivesALostConnection) {
    const int diamonds = GetUser()->data.diamonds;
    ASSERT_EQ(Lottery()->SenderLottery(kDiamondLottery, true), kLotteryAllowed);
    ASSERT_TRUE(DropConnection());
    ASSERT_TRUE(AwaitReconnect());
    ExpectSame("a draw over a reconnect");
    // The connection may drop before or after the server has drawn, so both ends of the matter are
    // allowed: nothing paid and nothing shown, or diamondPriceTen paid and the prizes shown.
    const int paid = diamonds - GetUser()->data.diamonds;
    EXPECT_EQ(paid, log.prizes.empty() ? 0 : GetLottery().diamondPriceTen) << "what is paid for is shown";
}

TEST_F(DrawsTest, TheGoldenHandIsUsedOnceAndSeveralTimes) {
    const int money = GetUser()->data.money;
    GoldHand()->SendGoldHand();
    ExpectSame("one use");
    EXPECT_EQ(GetUser()->goldHand.uses, 1);
    const int gain = GetUser()->data.money - money;
    EXPECT_GE(gain, 10000);
    EXPECT_TRUE(Shows(FormatText(LanStringFind("UI_GOLDHAND_GETNUM"), gain)));

    int uses = 0;
    int cost = 0;
    int gold = 0;
    // Fills in the uses, their cost and the gold to expect. It is asked before sending, because
    // the uses themselves change what it would answer.
    ASSERT_EQ(GetUser()->CheckMoreHand(uses, cost, &gold), kGoldHandAllowed);
    const int diamonds = GetUser()->data.diamonds;
    GoldHand()->SendMoreHand();
    ExpectSame("several uses");
    EXPECT_EQ(GetUser()->goldHand.uses, 1 + uses);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds - cost);
    // The first use brought at least 10000 and the others at least gold, so this is a lower bound
    // and not an exact sum.
    EXPECT_GE(GetUser()->data.money, money + 10000 + gold);
}

TEST_F(DrawsTest, TheWheelNeedsDiamondsThatWereRecharged) {
    // Diamonds in the purse are not enough here, as none of them were recharged. Both requests
    // must leave the spins at 0 and no reply outstanding.
    RechargeReturn()->SendRechargeReturn(kOneSpin);
    RechargeReturn()->SendRechargeReturn(3);
    ExpectSame("refused spins");
    EXPECT_EQ(GetUser()->rechargeReturn.spins, 0u);
}

}  // namespace
