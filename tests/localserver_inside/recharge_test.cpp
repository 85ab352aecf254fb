#include "common/model/user/user.h"
#include "common/protocol/gift_code.h"
#include "common/protocol/task.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/systems/task/task_system.h"
#include "common/world/game_host.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

class RechargeServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        m_visit = Enter();
    }

    static SMonthRecharge& Card() { return Probe::Annika().user->GetRecharge().GetMonthRecharge(); }
    static void Buy(const char* code) { Ask(c2s_gift_code::kUse, std::string(code)); }
    static void Accept(uint32_t task) { Ask(c2s_task::kAccept, static_cast<uint16_t>(task)); }
    static void Claim(uint32_t task) { Ask(c2s_task::kFinish, static_cast<uint16_t>(task)); }

private:
    Visit m_visit;
};

TEST_F(RechargeServerTest, AFurtherCardNeverLowersWhatADayPays) {
    constexpr uint32_t kDay = 86400;
    Buy("PAY11");
    EXPECT_EQ(Card().kind, kYearCard);
    Card().endTime -= 345 * kDay;
    const uint32_t end = Card().endTime;
    Buy("PAY9");
    EXPECT_EQ(Card().kind, kYearCard);
    EXPECT_EQ(Card().endTime, end + 30 * kDay);

    Card().endTime = GetServerTime();
    Buy("PAY9");
    EXPECT_EQ(Card().kind, kMonthCard);
    Buy("PAY10");
    EXPECT_EQ(Card().kind, kQuarterCard);
}

TEST_F(RechargeServerTest, ADayPaysWhatTheBetterCardPays) {
    constexpr int kMonthAndSeason = 300 + 880;  // what the purchases themselves bring
    for (const bool claimsBefore : {true, false}) {
        SCOPED_TRACE(claimsBefore);
        const int diamonds = Probe::Annika().user->data.diamonds;
        Buy("PAY9");
        Accept(YUE_KA_ID);
        if (claimsBefore) Claim(YUE_KA_ID);
        Buy("PAY10");
        Accept(QUARTER_KA_ID);
        for (const uint32_t task : {YUE_KA_ID, QUARTER_KA_ID}) Claim(task);
        EXPECT_EQ(Probe::Annika().user->data.diamonds, diamonds + kMonthAndSeason + 120);
        Card() = {};
        clock.Pass(24 * 3600 * 1000);
    }
}

}  // namespace
}  // namespace localserver
