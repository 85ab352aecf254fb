/*
 * Checks the clock and the calendar of QoTime. The clock tests run on a counter that stands still
 * until they change it, and the fixture hands QoTime back to the system's clock afterwards. One of
 * them does so midway, to see that the time goes on without a leap. The calendar tests do without
 * the fixture: one takes a fixed date apart, the other compares several readings of the present
 * moment.
 */
#include "qo_lib/time.h"

#include <gtest/gtest.h>

#include <chrono>
#include <limits>

using namespace qo_lib;

static uint64_t g_milliseconds = 0;

class Clock : public testing::Test {
protected:
    Clock() {
        // This is more than 32 bits can hold, so a reading in uint32_t has already lost its upper
        // part.
        g_milliseconds = 5000000000;
        // The lambda captures nothing, so the value it reads has to be static.
        QoTime::SetSource([] { return g_milliseconds; });
    }
    // The source is set for the whole class and would otherwise outlast the test.
    ~Clock() override { QoTime::SetSource(nullptr); }
};

TEST_F(Clock, CountsOnFromWhereItIs) {
    const uint32_t start = QoTime::Milliseconds();
    g_milliseconds += 1500;
    EXPECT_EQ(QoTime::nowMSecond, start) << "only a query moves the clock";
    EXPECT_EQ(QoTime::Milliseconds(), start + 1500);
    EXPECT_EQ(QoTime::nowMSecond, start + 1500);
    const auto before = std::chrono::steady_clock::now();
    QoTime::SetSource(nullptr);
    // The difference is unsigned: a clock that fell back would give a huge number and fail too.
    const uint32_t passed = QoTime::Milliseconds() - (start + 1500);
    EXPECT_LE(std::chrono::milliseconds(passed),
              std::chrono::steady_clock::now() - before + std::chrono::milliseconds(1));
}

TEST_F(Clock, MeasuresAcrossItsWrap) {
    // 16 up to the wrap and 16 after it make 32. In the reverse order no time has passed, rather
    // than almost 50 days.
    EXPECT_EQ(QoTime::Elapsed(0xFFFFFFF0, 0x10), 0x20u);
    EXPECT_EQ(QoTime::Elapsed(0x10, 0xFFFFFFF0), 0u);
    EXPECT_TRUE(QoTime::IsReached(0xFFFFFFF0, 0x10));
    EXPECT_TRUE(QoTime::IsReached(7, 7));
    EXPECT_FALSE(QoTime::IsReached(0x10, 0xFFFFFFF0));
}

TEST(Time, BreaksDownADate) {
    const QoTime fromText("2014-03-05 07:08:09");
    const QoTime date(2014, 3, 5, 7, 8, 9);
    const QoTime fromSeconds(date.seconds);
    for (const QoTime& time : {fromText, date, fromSeconds}) {
        EXPECT_EQ(time.seconds, date.seconds);
        const int fields[] = {time.year, time.month,  time.weekday, time.day,
                              time.hour, time.minute, time.second,  time.dayOfYear};
        // Wednesday is 3, and days of the year count from 0: 31 + 28 + 4 = 63.
        const int expected[] = {2014, 3, 3, 5, 7, 8, 9, 63};
        EXPECT_TRUE(std::equal(fields, fields + 8, expected)) << QoTime::SecondString(time.seconds);
    }
    EXPECT_STREQ(QoTime::SecondString(date.seconds), "2014-03-05 07:08:09");
    // 31 February runs over into 3 March.
    EXPECT_EQ(QoTime(2014, 2, 31, 0, 0, 0).month, 3);
    if constexpr (sizeof(time_t) > sizeof(int32_t)) {  // every moment of a 32-bit phone has a date
        EXPECT_STREQ(QoTime::SecondString(std::numeric_limits<time_t>::max()), "unknown");
    }
}

// Seconds may pass between any two lines, and midnight too.
TEST(Time, TellsTheLocalMoment) {
    const time_t before = time(nullptr);
    int year, month, weekday, day, hour, minute, second, millisecond;
    QoTime::Now(year, month, weekday, day, hour, minute, second, millisecond);
    EXPECT_TRUE(millisecond >= 0 && millisecond < 1000);
    const int secondOfDay = QoTime::GetSecond24();
    const time_t moments[] = {
        before,
        QoTime(year, month, day, hour, minute, second).seconds,
        QoTime(QoTime::Now()).seconds,
        QoTime::Second(),
        time(nullptr),
    };
    for (size_t i = 1; i < std::size(moments); ++i) {
        EXPECT_GE(moments[i], moments[i - 1] - 1) << i;  // the system's clocks are not of one accuracy
    }
    const QoTime start(before);
    // Past midnight this is negative: from 23:59:59 to 00:00:01 it is 1 - 86399 = -86398, which
    // the next line turns into 2.
    const int passed = secondOfDay - (start.hour * 3600 + start.minute * 60 + start.second);
    EXPECT_LE((passed + 86400) % 86400, moments[4] - before + 1);
}
