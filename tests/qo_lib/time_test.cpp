#include "qo_lib/time.h"

#include <gtest/gtest.h>

#include <limits>

using namespace qo_lib;

static uint64_t g_milliseconds = 0;

class Clock : public testing::Test {
protected:
    Clock() {
        g_milliseconds = 5000000000;
        QoTime::SetSource([] { return g_milliseconds; });
    }
    ~Clock() override { QoTime::SetSource(nullptr); }
};

TEST_F(Clock, CountsOnFromWhereItIs) {
    const uint32_t start = QoTime::Milliseconds();
    g_milliseconds += 1500;
    EXPECT_EQ(QoTime::nowMSecond, start) << "only a query moves the clock";
    EXPECT_EQ(QoTime::Milliseconds(), start + 1500);
    EXPECT_EQ(QoTime::nowMSecond, start + 1500);
    QoTime::SetSource(nullptr);
    EXPECT_LT(QoTime::Milliseconds() - (start + 1500), 1000u);
    EXPECT_NEAR(QoTime::Second(), static_cast<double>(time(nullptr)), 1);
}

TEST_F(Clock, MeasuresAcrossItsWrap) {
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
        const int expected[] = {2014, 3, 3, 5, 7, 8, 9, 63};
        EXPECT_TRUE(std::equal(fields, fields + 8, expected)) << QoTime::SecondString(time.seconds);
    }
    EXPECT_STREQ(QoTime::SecondString(date.seconds), "2014-03-05 07:08:09");
    EXPECT_EQ(QoTime(2014, 2, 31, 0, 0, 0).month, 3);
    if constexpr (sizeof(time_t) > sizeof(int32_t)) {  // every moment of a 32-bit phone has a date
        EXPECT_STREQ(QoTime::SecondString(std::numeric_limits<time_t>::max()), "unknown");
    }
}

TEST(Time, TellsTheLocalMoment) {
    int year, month, weekday, day, hour, minute, second, millisecond;
    const int before = QoTime::GetSecond24();
    QoTime::Now(year, month, weekday, day, hour, minute, second, millisecond);
    const time_t moment = QoTime(year, month, day, hour, minute, second).seconds;
    EXPECT_LE(time(nullptr) - moment, 1);
    EXPECT_TRUE(millisecond >= 0 && millisecond < 1000);
    EXPECT_LE((hour * 3600 + minute * 60 + second - before + 86400) % 86400, 1);
    EXPECT_EQ(std::string(QoTime::SecondString(moment)).substr(0, 10), std::string(QoTime::Now()).substr(0, 10));
}
