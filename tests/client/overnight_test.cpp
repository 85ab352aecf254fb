#include "client/systems/register_client.h"
#include "client/systems/seven_days_client.h"
#include "client/systems/share_client.h"
#include "common/model/user/whole_form.h"
#include "tests/client/online_test.h"

namespace {

using std::chrono::hours;
using std::chrono::minutes;
using std::chrono::seconds;

// A player's days over the end of a month. On one day the player stays away, on some days the change of day at 5 in the
// morning happens during the game, and on one of these the connection is lost.
class OvernightTest : public OnlineTest {
protected:
    enum EHabit { kComesAtNoon, kStaysAway, kStaysOverTheChange, kIsCutOffAtTheChange, kComesAfterMidnight };

    // The first day begins at noon.
    void GoTo(int day, seconds timeOfDay) {
        const seconds target = hours(24) * day + timeOfDay - hours(12);
        const seconds passed(TestClock::Passed() / 1000);
        if (target > passed) clock.Pass(std::chrono::milliseconds(target - passed).count());
    }
    void LogIn() {
        ASSERT_TRUE(EnterGame());
        ExpectSameOnServers("as he comes");
    }
    void ExpectSameOnServers(const char* when) {
        EXPECT_TRUE(AwaitOverTime(3, [this] { return WholeForm(*GetUser()) == servers.WholeUser(kRole); })) << when;
    }
    // Everything that the player can do each day.
    void Live() {
        if (RegisterSystem()->Send_GetReward()) ++signIns;
        RegisterSystem()->Send_GetVipReward();
        SevenDaysSystem()->Send7DayGet();
        ShareSystem()->SendShareMessage();
        Settle();
        EXPECT_FALSE(CGsRegisterMgr::CheckCanGet(*GetUser()));
        ExpectSameOnServers("after his deeds");
    }
    void LiveThrough(int day, EHabit habit) {
        switch (habit) {
            case kStaysAway:
                return;
            case kComesAtNoon:
                GoTo(day, hours(12));
                LogIn();
                break;
            case kComesAfterMidnight:  // it is still the day before
                GoTo(day, hours(1));
                LogIn();
                break;
            default:
                GoTo(day, hours(5) - minutes(1));
                LogIn();
                Live();
                if (habit == kIsCutOffAtTheChange) servers.Drop(kRole);
                Wait(120);
                ASSERT_TRUE(AwaitReconnect());
                ExpectSameOnServers("after the change");
        }
        Live();
        ExitApp();
    }

    int signIns = 0;
};

TEST_F(OvernightTest, BothEndsAgreeBeforeAndBehindIt) {
    constexpr int kLastOfMarch = 28;  // the first day is the third
    constexpr EHabit kHabits[] = {kStaysOverTheChange, kComesAtNoon,         kStaysOverTheChange, kComesAfterMidnight,
                                  kStaysAway,          kIsCutOffAtTheChange, kComesAtNoon};
    int day = kLastOfMarch - 1;
    for (const EHabit habit : kHabits) {
        SCOPED_TRACE(day);
        ASSERT_NO_FATAL_FAILURE(LiveThrough(day++, habit));
    }
    GoTo(day, hours(12));
    LogIn();
    EXPECT_EQ(GetUser()->signIn.vipCalendarDay, signIns);
    EXPECT_LE(GetUser()->signIn.monthCount, 6);
    EXPECT_GE(GetUser()->signIn.monthCount, 3);
}

}  // namespace
