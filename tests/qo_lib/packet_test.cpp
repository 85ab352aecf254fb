#include "qo_lib/packet.h"

#include <gtest/gtest.h>

using namespace qo_lib;

TEST(Packet, RoundTripOfARecord) {
    QoPacket packet(64);
    packet.BeginWrite();
    int number = -5;
    std::string text = "abc";
    packet << number << text;
    packet.BeginRead();
    int numberBack = 0;
    std::string textBack;
    packet << numberBack << textBack;
    EXPECT_FALSE(packet.IsError());
    EXPECT_EQ(numberBack, -5);
    EXPECT_EQ(textBack, "abc");
}
