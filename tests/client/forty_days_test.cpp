/*
 * Lives through forty days on a moving clock and compares the client's user with the servers'
 * after each day's actions. On days of play the card's task and the sign-in are claimed; on days
 * away the app is closed while time goes on. Once a week a new login must tell the same as the
 * client had counted by itself.
 */
#include "client/systems/gift_code_client.h"
#include "client/systems/register_client.h"
#include "client/systems/task_client.h"
#include "common/model/user/whole_form.h"
#include "qo_lib/time.h"
#include "tests/client/online_test.h"
#include "tests/client/told_at_login.h"

namespace {

class FortyDaysTest : public OnlineTest {
protected:
    // The state is taken before ExitApp(), so the new login is compared with what the running
    // client held.
    void ExpectSameAfterLogin() {
        const auto told = ToldAtLogin(*GetUser());
        ExitApp();
        ASSERT_TRUE(EnterGame());
        EXPECT_EQ(ToldAtLogin(*GetUser()), told);
    }
};

// From the third of March, with a card of thirty days, and away for two days of every week.
TEST_F(FortyDaysTest, BothEndsCountThemAlike) {
    constexpr uint64_t kHour = 3600 * 1000;
    constexpr uint32_t kCardTask = 1496;
    ASSERT_TRUE(EnterGame());
    GiftCodes()->SendDuiHuan("PAY9");
    int signedThisMonth = 0;
    int month = 0;
    for (int day = 0; day < 40; ++day) {
        SCOPED_TRACE(day);
        // Days 5 and 6, 12 and 13, and so on.
        const bool isAway = day % 7 >= 5;
        if (isAway) {
            if (App()) ExitApp();
        } else {
            if (!App()) ASSERT_TRUE(EnterGame());
            Wait(2);
            const int monthNow = qo_lib::QoTime(time_t{GetServerTime()}).month;
            // The count starts anew with the month. Day 28 is the last of March, so day 29 must
            // give 1 again.
            if (monthNow != month) signedThisMonth = 0;
            month = monthNow;
            // Days 0 to 29 are the card's thirty; from day 30 on the task can't be finished.
            EXPECT_EQ(TaskSystem()->FinishTask(kCardTask), day < 30);
            EXPECT_TRUE(RegisterSystem()->Send_GetReward());
            Settle();
            EXPECT_FALSE(RegisterSystem()->Send_GetReward());
            EXPECT_EQ(GetUser()->signIn.monthCount, ++signedThisMonth);
            EXPECT_TRUE(WholeForm(*GetUser()) == servers.WholeUser(kRole));
            // The last day before the player goes away.
            if (day % 7 == 4) ExpectSameAfterLogin();
        }
        // From noon to 22:00 and on to noon, together 24 hours.
        for (const int hours : {10, 14}) {  // the evening's goods, and the next day's noon
            clock.Pass(hours * kHour);
            if (!isAway) Wait(1);
        }
    }
}

}  // namespace
