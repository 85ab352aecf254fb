/*
 * Checks the layout of QoDBID, a 64-bit id made of several bit fields, and that generated ids stay
 * unique when the clock is late, set back or stopped. The clock is steered through QoTime, which
 * is shared state.
 */
#include "qo_lib/dbid.h"

#include <gtest/gtest.h>

#include <unordered_set>

#include "qo_lib/time.h"

using namespace qo_lib;

TEST(DBID, FieldsKeepToTheirBits) {
    QoDBID id;
    id.Generate(1, 3, 5, 1356969601, 7);
    // From the lowest bit: 7, then from bit 16 the one second since 1356969600, 5 from bit 45, 3
    // from bit 52 and 1 in bit 63.
    EXPECT_EQ(id, 0x8030a00000010007u);

    // Too large numbers lose their upper bits: 2048 leaves 0 in 11 bits, 255 leaves 127 in 7. A
    // time before the first possible second is raised to it.
    id.SetServerID(2048);
    id.SetLoginID(255);
    id.SetCreateTime(1356969599);
    EXPECT_EQ(id.GetOperator(), 1);
    EXPECT_EQ(id.GetServerID(), 0);
    EXPECT_EQ(id.GetLoginID(), 127);
    EXPECT_EQ(id.GetCreateTime(), 1356969600u);
    EXPECT_EQ(id.GetUID(), 7);
}

TEST(DBID, GeneratedIdsNeverComeTwice) {
    QoDBID server;
    server.Generate(1, 3, 5, 1400000000, 7);
    QoDBID::SetServerID(server);

    // The tick's second is old, and the clock is set back in between.
    const uint32_t now = QoTime::Second();
    QoTime::nowSecond = now - 10;
    std::unordered_set<uint64_t> ids;
    constexpr size_t kCount = 150000;
    for (size_t i = 0; i < kCount; ++i) {
        if (i == 100) QoTime::nowSecond = now - 20;
        if (i == 70000) QoTime::nowSecond = now - 10;
        ids.insert(QoDBID::Generate());
    }
    EXPECT_EQ(ids.size(), kCount);

    const QoDBID last(QoDBID::Generate());
    EXPECT_EQ(last.GetServerID(), 3);
    EXPECT_GE(last.GetCreateTime(), now);
}

TEST(DBID, AClockThatStandsStillIsNotWaitedFor) {
    static uint32_t still = 0;
    still = QoDBID(QoDBID::Generate()).GetCreateTime() + 1;
    QoTime::SetWallSource([] { return still; });
    QoTime::Second();
    std::unordered_set<uint64_t> ids;
    // More than the 65536 values of the lowest 16 bits, so one second can't serve them all.
    constexpr size_t kCount = 70000;
    for (size_t i = 0; i < kCount; ++i) ids.insert(QoDBID::Generate());
    EXPECT_EQ(ids.size(), kCount);
    // Later tests need the real clock again.
    QoTime::SetWallSource(nullptr);
}

TEST(DBID, SerialNumbersCountInBase36) {
    EXPECT_EQ(QoGenerateSerialNumber(0), "");
    EXPECT_EQ(QoGenerateSerialNumber(35), "z");
    EXPECT_EQ(QoGenerateSerialNumber(36), "10");
    EXPECT_EQ(QoGenerateSerialNumber(UINT64_MAX), "3w5e11264sgsf");
}
