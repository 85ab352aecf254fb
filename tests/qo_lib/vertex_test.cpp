/*
 * Checks the arithmetic of QoVertex3 on numbers that are easy to follow by hand, and what it does
 * where a length or a divisor is nearly zero.
 */
#include "qo_lib/vertex.h"

#include <gtest/gtest.h>

using namespace qo_lib;

TEST(Vertex, Arithmetic) {
    const QoVertex3 a(1, 2, 2);
    const QoVertex3 b(4, 6, 2);
    EXPECT_FLOAT_EQ(a.Modulus(), 3);
    EXPECT_FLOAT_EQ(a.Dot(b), 20);
    EXPECT_FLOAT_EQ(a.DistanceSq(b), 25);
    EXPECT_FLOAT_EQ(a.Distance(4, 6, 2), 5);
    // The product would be (0, 0, 6), but Cross returns it with length 1.
    EXPECT_EQ(QoVertex3(2, 0, 0).Cross({0, 3, 0}), QoVertex3(0, 0, 1));

    QoVertex3 sum = a;
    sum += b;
    sum *= 2;
    sum -= a;
    sum /= 3;
    EXPECT_EQ(sum, QoVertex3(3, 14 / 3.0f, 2));
    EXPECT_NE(sum, a);
    EXPECT_EQ(sum[0], sum.x);
    EXPECT_EQ(sum[1], sum.y);
    // An index past the end reads z.
    EXPECT_EQ(sum[5], sum.z);
    const float* floats = sum;
    EXPECT_EQ(floats[2], sum.z);
}

TEST(Vertex, ZeroLengths) {
    const QoVertex3 diagonal(0.5773502f, 0.5773502f, 0.5773502f);
    QoVertex3 zero;
    zero.Normalize();
    EXPECT_EQ(zero, diagonal);
    // Parallel vertices have a zero product, which gets the same substitute direction as a zero
    // vertex.
    EXPECT_EQ(QoVertex3(1, 2, 3).Cross({2, 4, 6}), diagonal);

    QoVertex3 vertex(1, 2, 3);
    // A divisor this small leaves the vertex as it was.
    vertex /= 0.0000001f;
    EXPECT_EQ(vertex, QoVertex3(1, 2, 3));
}
