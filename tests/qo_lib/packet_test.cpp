#include "qo_lib/packet.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <random>

#include "qo_lib/util.h"

using namespace qo_lib;

namespace {

std::string Hex(const QoPacket& packet) {
    std::string hex;
    for (int i = 0; i < packet.GetDataSize(); ++i) {
        hex += CA(i > 0 ? " %02x" : "%02x", static_cast<unsigned char>(packet.GetData()[i]));
    }
    return hex;
}

// The value has these bytes on the wire and comes back from them.
template <class T>
void ExpectWire(T value, const char* bytes) {
    QoPacket packet(64);
    packet.BeginWrite();
    packet << value;
    EXPECT_EQ(Hex(packet), bytes);

    packet.BeginRead();
    T back{};
    packet << back;
    EXPECT_EQ(back, value);
    EXPECT_EQ(packet.GetUnreadSize(), 0);
    EXPECT_FALSE(packet.IsError());
}

// A packet about to read these bytes.
struct Reader : QoPacket {
    explicit Reader(const std::string& hex) {
        std::string bytes;
        for (size_t i = 0; i < hex.size(); i += 3) bytes += static_cast<char>(std::stoi(hex.substr(i, 2), nullptr, 16));
        CopyData(bytes.data(), static_cast<int>(bytes.size()));
        BeginRead();
    }
};

}  // namespace

TEST(Packet, WireForm) {
    ExpectWire(true, "01");
    ExpectWire('A', "41");
    ExpectWire<unsigned char>(255, "ff");
    ExpectWire<unsigned short>(0x1234, "12 34");
    ExpectWire<short>(-2, "ff fe");
    ExpectWire(1, "00 00 00 01");
    ExpectWire(-2, "ff ff ff fe");
    ExpectWire(0x89abcdefu, "89 ab cd ef");
    ExpectWire<long long>(-2, "ff ff ff ff ff ff ff fe");
    ExpectWire<uint64_t>(0x0123456789abcdef, "01 23 45 67 89 ab cd ef");
    ExpectWire(1.0f, "3f 80 00 00");
    ExpectWire(-2.0, "c0 00 00 00 00 00 00 00");
    ExpectWire(std::string("abc"), "00 04 61 62 63 00");
    ExpectWire(std::string(), "00 01 00");
    ExpectWire(std::vector<int>{1, 2, -1}, "00 03 00 00 00 01 00 00 00 02 ff ff ff ff");
    ExpectWire(std::vector<unsigned char>{7, 8}, "00 02 07 08");
    ExpectWire(std::list<short>{1, 2}, "00 02 00 01 00 02");
    ExpectWire(std::list<int>{}, "00 00");
}

TEST(Packet, LongHasFourBytes) {
    QoPacket packet(4);
    packet.BeginWrite();
    EXPECT_TRUE(packet.WriteLong(-2));
    EXPECT_EQ(Hex(packet), "ff ff ff fe");
    packet.BeginRead();
    long value = 0;
    EXPECT_TRUE(packet.ReadLong(value));
    EXPECT_EQ(value, -2);
}

TEST(Packet, WritesUpToItsCapacity) {
    QoPacket none;
    EXPECT_FALSE(none.WriteInt(1));
    EXPECT_TRUE(none.IsError());

    QoPacket packet(6);
    packet.BeginWrite();
    EXPECT_TRUE(packet.WriteInt(1));
    EXPECT_TRUE(packet.WriteShort(2));
    EXPECT_FALSE(packet.WriteByte(3));
    EXPECT_TRUE(packet.IsError());
    EXPECT_EQ(Hex(packet), "00 00 00 01 00 02");

    packet.BeginWrite();
    EXPECT_FALSE(packet.IsError());
    EXPECT_EQ(packet.GetDataSize(), 0);
    EXPECT_EQ(std::string(packet.GetData(), 6), std::string(6, '\0'));

    EXPECT_FALSE(packet.SetSize(QoPacket::kMaxCapacity + 1));
    EXPECT_FALSE(packet.SetSize(-1));
    EXPECT_EQ(packet.GetMaxSize(), 6);
    EXPECT_TRUE(packet.SetSize(QoPacket::kMaxCapacity));
    EXPECT_EQ(packet.GetMaxSize(), QoPacket::kMaxCapacity);
}

TEST(Packet, RefusesWhatItsLengthFieldsCannotHold) {
    QoPacket packet(QoPacket::kMaxCapacity);
    const std::string longest(QoPacket::kMaxTextLength, 'x');
    const std::vector<char> block(QoPacket::kMaxBinaryLength + 1);

    packet.BeginWrite();
    EXPECT_TRUE(packet.WriteString(longest));
    EXPECT_TRUE(packet.WriteBinary(block.data(), QoPacket::kMaxBinaryLength));
    packet.BeginRead();
    std::string text;
    char* bytes = nullptr;
    int length = 0;
    EXPECT_TRUE(packet.ReadString(text) && packet.ReadBinary(bytes, length));
    EXPECT_EQ(text, longest);
    EXPECT_EQ(length, QoPacket::kMaxBinaryLength);

    const auto expectRefused = [&](auto write) {
        packet.BeginWrite();
        write();
        EXPECT_TRUE(packet.IsError());
        EXPECT_EQ(packet.GetDataSize(), 0);
    };
    expectRefused([&] { packet.WriteString(longest + 'x'); });
    expectRefused([&] { packet.WriteBinary(block.data(), QoPacket::kMaxBinaryLength + 1); });
    std::vector<unsigned char> elements(32768);
    expectRefused([&] { packet << elements; });
}

TEST(Packet, FailedReadKeepsTheVariableAndTheFlag) {
    Reader packet("00 01 02");
    int number = 77;
    EXPECT_FALSE(packet.ReadInt(number));
    EXPECT_EQ(number, 77);
    unsigned char byte = 0;
    EXPECT_TRUE(packet.ReadByte(byte));
    EXPECT_TRUE(packet.IsError());
    packet.BeginRead();
    EXPECT_FALSE(packet.IsError());

    EXPECT_FALSE(packet.WriteByte(1));
    EXPECT_TRUE(packet.IsError());
    packet.BeginWrite();
    EXPECT_FALSE(packet.ReadByte(byte));
    EXPECT_TRUE(packet.IsError());
}

TEST(Packet, ReadsTexts) {
    std::string text;
    EXPECT_TRUE(Reader("00 03 61 62 63").ReadString(text));  // the last byte always ends the text
    EXPECT_EQ(text, "ab");
    EXPECT_TRUE(Reader("00 05 61 00 62 63 00").ReadString(text));
    EXPECT_EQ(text, "a");

    for (const char* bytes : {"00 00 61 00", "ff ff 61 00", "00 03 61 00"}) {
        Reader packet(bytes);
        EXPECT_FALSE(packet.ReadString(text)) << bytes;
        EXPECT_EQ(text, "a");
        EXPECT_TRUE(packet.IsError());
        EXPECT_EQ(packet.GetUnreadSize(), 2);
    }

    // Without copying: the text is in the packet's own bytes, and terminated there.
    char lent[] = {0, 3, 'a', 'b', 'c'};
    QoPacket packet;
    packet.BeginRead(lent, sizeof(lent));
    char* start = nullptr;
    EXPECT_TRUE(packet.ReadString(start));
    EXPECT_EQ(start, lent + 2);
    EXPECT_STREQ(start, "ab");
}

TEST(Packet, ReadsBlocks) {
    Reader packet("00 00 00 02 61 62 00 03 61 62");
    char* bytes = nullptr;
    int length = -1;
    EXPECT_FALSE(packet.ReadBinary(bytes, length));  // empty, but no error
    EXPECT_EQ(length, -1);
    EXPECT_FALSE(packet.IsError());
    EXPECT_TRUE(packet.ReadBinary(bytes, length));
    EXPECT_EQ(std::string(bytes, length), "ab");
    EXPECT_FALSE(packet.ReadBinary(bytes, length));
    EXPECT_TRUE(packet.IsError());
}

TEST(Packet, ContainerStopsAtTheFirstBrokenElement) {
    std::vector<int> numbers = {9, 9, 9, 9};
    Reader("7f ff 00 00 00 01 00 00 00 02 00 00") << numbers;
    EXPECT_EQ(numbers, (std::vector<int>{1, 2}));
    Reader("ff ff 00 00 00 01") << numbers;
    EXPECT_TRUE(numbers.empty());

    std::list<std::string> texts = {"old"};
    Reader packet("00 03 00 02 61 00 00 00 00 02 62 00");  // the second one has no length
    packet << texts;
    EXPECT_EQ(texts, std::list<std::string>{"a"});
    EXPECT_TRUE(packet.IsError());
}

TEST(Packet, Copies) {
    QoPacket packet(100);
    packet.BeginWrite();
    packet.WriteInt(1);
    packet.WriteInt(2);

    QoPacket copy(packet);
    EXPECT_EQ(Hex(copy), "00 00 00 01 00 00 00 02");
    EXPECT_EQ(copy.GetMaxSize(), 8);

    packet = *&packet;
    EXPECT_EQ(packet.GetMaxSize(), 100);
    EXPECT_TRUE(packet.CopyData(packet.GetData() + 4, 4));
    EXPECT_EQ(Hex(packet), "00 00 00 02");
    EXPECT_FALSE(packet.CopyData(nullptr, 4));
    EXPECT_FALSE(packet.CopyData("x", 0));
    EXPECT_EQ(Hex(packet), "00 00 00 02");

    char lent[] = "lent";
    packet.BeginRead(lent, 4);
    copy = packet;
    EXPECT_EQ(Hex(copy), "6c 65 6e 74");
    packet.BeginRead();  // its own bytes are still there
    EXPECT_EQ(Hex(packet), "00 00 00 02");

    copy = QoPacket();
    EXPECT_EQ(copy.GetDataSize(), 0);

    char saved[4] = {};
    EXPECT_FALSE(packet.SaveToBuffer(saved, 5));
    EXPECT_TRUE(packet.SaveToBuffer(saved, 4));
    EXPECT_EQ(saved[3], 2);
}

TEST(Packet, SurvivesAnyBytes) {
    std::mt19937 random(1);
    for (int round = 0; round < 5000; ++round) {
        // Exactly as large as its content, so that the sanitizer sees a read behind it. Most bytes are small,
        // or no length would fit.
        std::vector<char> bytes(random() % 64);
        for (char& byte : bytes) byte = static_cast<char>(random() % 8 ? random() % 2 * (random() % 6) : random());
        QoPacket packet;
        packet.BeginRead(bytes.data(), static_cast<int>(bytes.size()));

        double number = 0;
        char* text = nullptr;
        int length = 0;
        std::vector<std::list<std::string>> nested;
        for (int field = 0; field < 8; ++field) {
            const int unread = packet.GetUnreadSize();
            const bool hadFailed = packet.IsError();
            switch (random() % 4) {
                case 0:
                    packet << number;
                    break;
                case 1:
                    if (packet.ReadString(text)) length = static_cast<int>(std::strlen(text));
                    break;
                case 2:
                    if (packet.ReadBinary(text, length)) std::fill_n(text, length, 'x');
                    break;
                default:
                    packet << nested;
            }
            ASSERT_GE(packet.GetUnreadSize(), 0);
            ASSERT_TRUE(packet.GetUnreadSize() < unread || packet.IsError());
            ASSERT_TRUE(packet.IsError() || !hadFailed);
            ASSERT_LE(static_cast<size_t>(length), bytes.size());
            ASSERT_LE(nested.size(), bytes.size());
        }
    }
}
