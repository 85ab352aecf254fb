/*
 * Checks the size limits of QoCreateBuffer and that a buffer is given out again, with its new
 * size, only once it was released.
 */
#include "qo_lib/buffer.h"

#include <gtest/gtest.h>

using namespace qo_lib;

TEST(Buffer, IsReusedOnlyAfterItsRelease) {
    // The largest size is 131071.
    EXPECT_EQ(QoCreateBuffer(131072), nullptr);
    EXPECT_EQ(QoCreateBuffer(-1), nullptr);
    IBuffer* first = QoCreateBuffer(131071);
    IBuffer* second = QoCreateBuffer(10);
    EXPECT_NE(first, second);
    EXPECT_EQ(first->GetSize(), 131071);

    first->Release();
    IBuffer* third = QoCreateBuffer(20);
    EXPECT_EQ(third, first);
    EXPECT_EQ(third->GetSize(), 20);
    second->Release();
    third->Release();
}
