#include "qo_lib/frame.h"

#include <gtest/gtest.h>

#include <string>

#include "qo_lib/frame_key.h"
#include "qo_lib/packet.h"

using namespace qo_lib;

namespace {

const std::string kText = "abcdefghijkl";
const QoFrameKey kKey = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16};

QoPacket Command(const std::string& bytes) {
    return QoPacket(bytes.data(), static_cast<int>(bytes.size()));
}

std::string Payload(const QoNetPacket& frame) {
    return std::string(frame.GetData(), static_cast<size_t>(frame.GetTotalSize())).substr(QoNetPacket::kHeadSize);
}

}  // namespace

TEST(Frame, HeadOnTheWire) {
    QoNetPacket frame;
    ASSERT_TRUE(frame.AddCmdPacket(Command("abcdef")));
    frame.SetSeq(0x1234);
    frame.Compress();
    EXPECT_EQ(std::string(frame.GetData(), 11), std::string("\x52\x12\x34\x00\x06"
                                                            "abcdef",
                                                            11));
}

TEST(Frame, ScramblesAllButTheLastFiveBytes) {
    for (const size_t length : {1u, 5u, 6u, 12u}) {
        QoNetPacket frame;
        const std::string text = kText.substr(0, length);
        ASSERT_TRUE(frame.AddCmdPacket(Command(text)));
        frame.Encrypt(kKey.data(), 16);
        std::string expected = text;
        for (size_t i = 0; i + 5 < length; ++i) expected[i] ^= static_cast<char>(i + 1);
        EXPECT_EQ(Payload(frame), expected);
        EXPECT_TRUE(frame.IsEncrypt());

        frame.Decrypt(kKey.data(), 16);
        EXPECT_EQ(Payload(frame), text);
        EXPECT_FALSE(frame.IsEncrypt());
    }
}

TEST(Frame, ScramblingRepeatsTheKeyAndNeedsOne) {
    QoNetPacket frame;
    ASSERT_TRUE(frame.AddCmdPacket(Command(std::string(40, '\0'))));
    frame.Encrypt(kKey.data(), 16);
    EXPECT_EQ(Payload(frame)[16], 1);
    EXPECT_EQ(Payload(frame)[34], 3);
    EXPECT_EQ(Payload(frame)[35], 0);

    const std::string scrambled = Payload(frame);
    frame.Decrypt(nullptr, 0);
    EXPECT_EQ(Payload(frame), scrambled);
}

TEST(Frame, CarriesCommandsOfOneTo65535Bytes) {
    QoNetPacket frame;
    EXPECT_TRUE(frame.AddCmdPacket(Command(std::string(65535, 'x'))));
    EXPECT_EQ(frame.GetTotalSize(), 65540);
    EXPECT_FALSE(frame.AddCmdPacket(Command(std::string(65536, 'x'))));
    EXPECT_FALSE(frame.AddCmdPacket(QoPacket(16)));
}

TEST(Frame, CarriesAReceivedCommandOn) {
    QoNetPacket received, relayed;
    ASSERT_TRUE(received.AddCmdPacket(Command(kText)));
    QoPacket lent;
    received.AttachCmdPacket(lent);
    ASSERT_TRUE(relayed.AddCmdPacket(lent));
    EXPECT_EQ(Payload(relayed), kText);
}

TEST(Frame, RecognisesWholeFrames) {
    const struct {
        std::string bytes;
        int size;
    } cases[] = {
        {"", 0},
        {std::string("\x52\0\1\0", 4), 0},
        {std::string("\x52\0\1\0\x64", 5) + std::string(50, 'x'), 0},
        {std::string("\x52\0\1\0\2xyz", 8), 7},
        {std::string("\x42\0\1\0\2xy", 7), -1},
        {std::string("\xD2\0\1\0\2xy", 7), -1},
        {std::string("\x52\0\1\0\0xy", 7), -1},
    };
    for (const auto& item : cases) {
        EXPECT_EQ(QoNetPacket::Recognise(item.bytes.data(), static_cast<int>(item.bytes.size())), item.size);
    }
}

TEST(Frame, PoolReusesReleasedFramesAndGrows) {
    QoFramePool pool;
    std::vector<QoNetPacket*> held;
    for (int i = 0; i < 15; ++i) held.push_back(pool.Take());
    EXPECT_EQ(pool.GetCount(), 15);

    held[3]->Release();
    EXPECT_EQ(pool.Take(), held[3]);
    held.push_back(pool.Take());
    EXPECT_EQ(pool.GetCount(), 16);
    for (QoNetPacket* frame : held) frame->Release();
    EXPECT_EQ(pool.Take(), held[0]);
    held[0]->Release();
}
