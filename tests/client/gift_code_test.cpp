/*
 * Sends gift and payment codes to the local servers and checks the answer and what the user gains.
 * Use() sends one code and returns the refusal that an event brought, or kCardOk when none came.
 * Gifts are checked by money, also after the table of codes has changed, and payments by diamonds,
 * the card's end and the totals, on the client and the servers.
 */
#include "client/systems/gift_code_client.h"

#include "common/protocol/gift_code.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/events.h"
#include "tests/client/online_test.h"

namespace {

// What the servers answer to each code.
class GiftCodeTest : public OnlineTest {
protected:
    // Success raises no refusal, so last must hold kCardOk before each code.
    struct Refusals : qo_lib::QoObject {
        Refusals() { Listen(CEV_GIFT_CODE_REFUSED, this, &Refusals::Note); }
        void Note(int error) { last = error; }
        int last = kCardOk;
    };

    // Resets the last refusal first, or an earlier one would be taken for this code's answer.
    int Use(const std::string& code) {
        refusals->last = kCardOk;
        GiftCodes()->SendDuiHuan(code);
        EXPECT_TRUE(Settle());
        return refusals->last;
    }
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(EnterGame());
        refusals = std::make_unique<Refusals>();
    }
    // The listener goes before the base takes down what it listens to.
    void TearDown() override {
        refusals.reset();
        OnlineTest::TearDown();
    }

    std::unique_ptr<Refusals> refusals;
};

TEST_F(GiftCodeTest, AGiftIsGivenOnceAndEachRefusalHasItsReason) {
    const int money = GetUser()->data.money;
    EXPECT_EQ(Use("HEARTH"), kCardOk);
    EXPECT_EQ(GetUser()->data.money, money + 8000);

    // "hearth " is answered like HEARTH, which was used above: case and the trailing space don't
    // matter.
    const std::pair<const char*, CardTypeError> cases[] = {
        {"", kCardNotFound},         {"hearth ", kCardHaveGot},
        {"PAY", kCardNotFound},      {"PAY63", kCardNotFound},
        {"PAY1x", kCardNotFound},    {"PAY-1", kCardNotFound},
        {"HEARTH", kCardHaveGot},    {"EARLYBIRD", kCardUsedUp},
        {"YULE2020", kCardOverTime}, {"CHANNEL", kCardOtherChannel},
        {"CENTURY", kCardNotTime},
    };
    for (const auto& [code, error] : cases) EXPECT_EQ(Use(code), error) << code;
    ExitApp();
    // HEARTH keeps its ID 1 in the new table, and the role's earlier use still counts after the
    // restart. The second code is written in small letters here and works as well: 8000 + 50.
    serverFolder.Write("gift_codes.csv",
                       "ID,code,reward,num,uses,from,until,channelOnly\n"
                       "1,HEARTH,2,8000,9,2020-01-01 00:00:00,2037-01-01 00:00:00,0\n"
                       "2,payday27,2,50,9,2020-01-01 00:00:00,2037-01-01 00:00:00,0\n");
    ASSERT_TRUE(RestartServers() && EnterGame());
    EXPECT_EQ(Use("HEARTH"), kCardHaveGot);
    EXPECT_EQ(GetUser()->data.money, money + 8000);
    EXPECT_EQ(Use("payday27"), kCardOk);
    EXPECT_EQ(GetUser()->data.money, money + 8050);
}

TEST_F(GiftCodeTest, APaymentIsBookedOnBothEnds) {
    // Compares the client's diamonds with the servers' after each code and returns the gain, which
    // is 0 for a refused one.
    const auto diamondsOf = [this](const std::string& code, int error = kCardOk) {
        const int before = GetUser()->data.diamonds;
        EXPECT_EQ(Use(code), error) << code;
        EXPECT_EQ(GetUser()->data.diamonds, Player().diamonds);
        return GetUser()->data.diamonds - before;
    };
    EXPECT_EQ(diamondsOf("PAY9"), 300);
    EXPECT_EQ(GetUser()->GetVipLevel(), 3);
    const SMonthRecharge& card = GetUser()->GetRecharge().GetMonthRecharge();
    EXPECT_EQ(card.kind, kMonthCard);
    // A copy, while card is a reference that shows the later end. The second card adds 30 * 86400
    // = 2592000 seconds to the old end instead of starting from now; a third is refused.
    const uint32_t end = card.endTime;
    EXPECT_EQ(diamondsOf("PAY9"), 300);
    EXPECT_EQ(card.endTime, end + 30 * 86400);
    EXPECT_EQ(diamondsOf("PAY9", kCardNotTime), 0);

    EXPECT_EQ(diamondsOf("PAY7"), 240);
    EXPECT_EQ(diamondsOf("PAY7", kCardHaveGot), 0);
    EXPECT_EQ(diamondsOf("PAY12"), 1920);
    EXPECT_EQ(diamondsOf("PAY6"), 7680);
    EXPECT_EQ(diamondsOf("PAY6"), 7680);
    // The total leaves out the extra diamonds: PAY7 gave 240 but counts 120, PAY12 gave 1920 but
    // counts 1280. The sum is 14960, and the amount paid below is a tenth of it, 1496.
    EXPECT_EQ(GetUser()->vip.rechargeDiamonds, 300u + 300 + 120 + 1280 + 6480 + 6480);
    EXPECT_EQ(GetUser()->vip.paid, 30u + 30 + 12 + 128 + 648 + 648);

    // Compares the recharge data as written bytes, so a difference in any written field shows
    // after the reconnect.
    const auto form = [] { return Written([](qo_lib::QoPacket& out) { GetUser()->GetRecharge().Serialize(out); }); };
    const std::string told = form();
    const int vip = GetUser()->GetVipLevel();
    ASSERT_TRUE(DropConnection() && AwaitReconnect());
    EXPECT_EQ(form(), told);
    EXPECT_EQ(GetUser()->GetVipLevel(), vip);
}

}  // namespace
