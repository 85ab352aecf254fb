/*
 * Tests a monthly sign-in calendar against a small register.csv: which row a place shows, when a
 * user may sign in, whose VIP reward is open and how the record is serialized. SetRecord puts the
 * user in a chosen state, and ShownAt and VipRow reduce the calendar's answer to a row ID, with 0
 * for none. The answers depend on the test clock, so the order of the Pass calls matters.
 */
#include "common/systems/register/register_system.h"

#include "common/data/income_tables.h"
#include "common/model/user/game_day.h"
#include "tests/common/account_test.h"

namespace {

// Monday the 3rd of March. Row 9 stands behind a gap, and 6 to 8 have days that no month has.
class RegisterRulesTest : public AccountTest {
protected:
    RegisterRulesTest() {
        WriteFile("register.csv",
                  "ID,month,day,needvip\n1,3,5,0\n2,0,5,0\n3,0,4,2\n4,13,8,0\n5,4,4,0\n6,0,32,0\n7,3,-1,0\n8,13,0,0\n"
                  "10,0,1,0\n");
    }

    static const CGsRegisterMgr& Calendar() { return *RegisterSystem_Shared(); }
    int ShownAt(int place) const {
        const SRegisterInfo* row = Calendar().FindShown(*user, place);
        return row ? row->id : 0;
    }
    void SetRecord(uint32_t lastDay, uint8_t count, int newcomerDay) {
        user->signIn = {lastDay, count, false, newcomerDay};
    }
    // The row whose VIP reward is open, or 0.
    int VipRow(bool checkLevel = false) const {
        const SRegisterInfo* row = nullptr;
        return Calendar().CheckCanGetVip(*user, row, checkLevel) ? row->id : 0;
    }
};

TEST_F(RegisterRulesTest, AMonthsOwnRowGoesBeforeThatOfEveryMonth) {
    EXPECT_EQ(Calendar().GetDayCount(), 31);
    // Places count from 0, so place 4 is day 5: row 1 of March beats row 2 of month 0.
    EXPECT_EQ(ShownAt(4), 1);
    EXPECT_EQ(ShownAt(3), 3);
    // Row 10 is for day 1 of every month, yet it is not found behind the missing ID 9.
    EXPECT_EQ(ShownAt(0), 0);
    for (const int place : {-1, 31, INT32_MAX}) EXPECT_EQ(ShownAt(place), 0) << place;

    // The next month begins with the game's day, at 5 o'clock.
    const time_t fourOClock = qo_lib::QoTime(2025, 4, 1, 4, 0, 0).seconds;
    Pass(static_cast<uint32_t>(fourOClock - TestClock::Seconds()) * 1000, 600'000);
    EXPECT_EQ(ShownAt(4), 1);
    Pass(3600'000, 600'000);
    EXPECT_EQ(Calendar().GetDayCount(), 30);
    EXPECT_EQ(ShownAt(4), 2);
    EXPECT_EQ(ShownAt(3), 5);
}

TEST_F(RegisterRulesTest, HeSignsInOnceADayUntilTheCountHasReachedTheDate) {
    const uint32_t today = GetNowDay(CROSS_DAY_HOUR);
    const struct {
        uint32_t lastDay;
        uint8_t count;
        bool allowed;
    } cases[] = {{0, 0, true}, {today - 1, 2, true}, {today - 1, 3, false}, {today, 0, false}};
    // On the 3rd a count of 2 leaves one sign-in open and a count of 3 none. A record dated today
    // is refused even at count 0.
    for (const auto& [lastDay, count, allowed] : cases) {
        SetRecord(lastDay, count, 0);
        EXPECT_EQ(CGsRegisterMgr::CheckCanGet(*user), allowed) << int{count};
    }

    // The month's last day lasts until 5 o'clock on the first.
    Pass(28 * 24 * 3600'000u + 14 * 3600'000u, 600'000);
    for (const uint8_t count : {30, 31}) {
        SetRecord(0, count, 0);
        EXPECT_EQ(CGsRegisterMgr::CheckCanGet(*user), count == 30);
    }
}

TEST_F(RegisterRulesTest, TheVipRewardIsThatOfTheDayWhichHeSignsOrHasJustSigned) {
    const uint32_t today = GetNowDay(CROSS_DAY_HOUR);
    // Not yet signed, count 2 means place 2, and newcomer day 7 looks ahead to day 8 of month 13,
    // row 4. Once signed, count 3 and day 8 lead to the same place and row.
    SetRecord(0, 2, 7);
    EXPECT_EQ(VipRow(), 4);
    EXPECT_EQ(ShownAt(2), 4);
    SetRecord(today, 3, 8);
    EXPECT_EQ(VipRow(), 4);
    EXPECT_EQ(ShownAt(2), 4);

    // No row of month 13 has this day, so count 4 falls back to day 4 of every month, row 3, which
    // needs VIP 2.
    SetRecord(today, 4, INT32_MAX);
    EXPECT_EQ(VipRow(), 3);
    for (const auto& [points, row] : {std::pair{0u, 0}, {1u, 3}}) {
        if (points) user->AddRewardVip(1000000);
        EXPECT_EQ(VipRow(true), row);
    }
    user->signIn.vipRewardTaken = true;
    EXPECT_EQ(VipRow(), 0);
    // SetRecord clears the taken flag, so these zeros come from the count: 0 gives no place, 3 a
    // day without a row, 40 and 255 days past the month.
    for (const uint8_t count : {0, 3, 40, 255}) {
        SetRecord(today, count, 0);
        EXPECT_EQ(VipRow(), 0) << int{count};
    }
}

TEST_F(RegisterRulesTest, ACutRecordChangesNothing) {
    SetRecord(7, 3, 9);
    std::string bytes = Written(FORM(CGsRegisterMgr::_SerializeInfo, *user));
    EXPECT_EQ(bytes, Bytes(7, U8{3}, U8{0}, 9));
    SetRecord(1, 1, 1);
    // Eight of the ten bytes end inside the last int. lastDay was complete, yet it stays 1,
    // because nothing is stored before the whole record is read.
    EXPECT_FALSE(Reads(bytes.substr(0, 8), FORM(CGsRegisterMgr::_SerializeInfo, *user)));
    EXPECT_EQ(user->signIn.lastDay, 1u);
    EXPECT_TRUE(Reads(bytes, FORM(CGsRegisterMgr::_SerializeInfo, *user)));
    EXPECT_EQ(user->signIn.vipCalendarDay, 9);
}

}  // namespace
