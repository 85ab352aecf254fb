#include "common/model/user/user.h"
#include "common/protocol/gift_code.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/recharge/user_recharge.h"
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

}  // namespace
}  // namespace localserver
