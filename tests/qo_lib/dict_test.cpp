/*
 * Checks QoDict, which keeps values of several types under text keys. Covered are the typed
 * getters and setters, owned memory blocks, comparison, walking through the keys and the form in a
 * QoPacket. Save writes a dictionary and turns the packet round for reading, and Keys lists a
 * dictionary by walking it. A single cursor serves both walks and look-ups, so the order of calls
 * matters.
 */
#include "qo_lib/dict.h"

#include <gtest/gtest.h>

#include <random>

using namespace qo_lib;

namespace {

// A packet about to read what the dictionary writes.
void Save(QoDict& dict, QoPacket& packet) {
    // Makes room for the largest packet, so that a failed write is not a matter of size.
    packet.SetSize(QoPacket::kMaxCapacity);
    packet.BeginWrite();
    packet << dict;
    EXPECT_FALSE(packet.IsError());
    packet.BeginRead();
}

std::string Keys(QoDict& dict) {
    std::string keys;
    std::string key;
    // Uses the dictionary's own cursor, so a walk that was under way before the call is lost.
    for (QoDictValue* value = dict.FirstValue(key); value; value = dict.NextValue(key)) keys += key + ' ';
    return keys;
}

}  // namespace

TEST(Dict, GettersReadWhatTheirSettersStore) {
    QoDict dict;
    dict.SetBool("bool", true);
    dict.SetChar("char", static_cast<char>(-5));
    dict.SetWord("word", 65535);
    dict.SetShort("short", -5);
    dict.SetLong("long", -5);
    dict.SetDword("dword", 4000000000u);
    dict.SetInt64("int64", -5000000000);
    dict.SetDouble("double", 0.1);
    dict.SetString("text", "abc");

    EXPECT_TRUE(dict.GetBool("bool"));
    EXPECT_EQ(dict.GetChar("char"), -5);
    // Widening keeps the sign of a char, while a word of 65535 stays positive.
    EXPECT_EQ(dict.GetInt("char"), -5);
    EXPECT_EQ(dict.GetWord("word"), 65535);
    EXPECT_EQ(dict.GetInt("word"), 65535);
    EXPECT_EQ(dict.GetShort("short"), -5);
    EXPECT_EQ(dict.GetLong("long"), -5);
    EXPECT_EQ(dict.GetDword("dword"), 4000000000u);
    EXPECT_EQ(dict.GetInt64("int64"), -5000000000);
    // A double is stored as a float, so 0.1 comes back with the float's precision only.
    EXPECT_EQ(dict.GetDouble("double"), static_cast<double>(0.1f));
    EXPECT_EQ(dict.GetString("text"), "abc");

    EXPECT_EQ(dict.GetUint64("text"), 0u);  // no number: nothing of the text's insides
    EXPECT_EQ(dict.GetFloat("text"), 0);
    EXPECT_EQ(dict.GetString("word"), "");
    EXPECT_EQ(dict.GetMemPacket("text"), nullptr);
    EXPECT_EQ(dict.GetInt("Word"), 0);
    EXPECT_EQ(dict.GetString("absent"), "");
    EXPECT_EQ(dict.FindKey("absent"), nullptr);
    // The index operator adds an empty value for an unknown key, which FindKey doesn't. That is
    // why the key is absent one line above and present one line below.
    EXPECT_EQ(dict["absent"].GetType(), QoDictValue::kEmpty);
    EXPECT_NE(dict.FindKey("absent"), nullptr);
}

TEST(Dict, BlocksAreOwnedAndBounded) {
    QoDict dict;
    const char bytes[] = {'a', 'b', 'c'};  // not ended by a zero
    EXPECT_TRUE(dict.SetMemBuffer("block", bytes, 3));
    EXPECT_EQ(dict.GetString("block"), "abc");
    EXPECT_EQ(dict.GetUint64("block"), 0u);

    char* stored = nullptr;
    int length = 0;
    ASSERT_TRUE(dict.GetMemBuffer("block", stored, length));
    EXPECT_NE(stored, bytes);
    // The source lies inside the block being replaced, so the bytes must be copied before the old
    // block is given up.
    EXPECT_TRUE(dict.SetMemBuffer("block", stored + 1, 2));  // a part of itself
    EXPECT_EQ(dict.GetString("block"), "bc");

    for (int i = 0; i < 2; ++i) {  // ready to be read each time
        unsigned short value = 0;
        EXPECT_TRUE(dict.GetMemPacket("block")->ReadWord(value));
        // Words are read with the high byte first: 98 * 256 + 99 = 25187.
        EXPECT_EQ(value, 'b' * 256 + 'c');
    }
    // A negative length is refused and leaves the old block, while a null pointer with length 0 is
    // a valid empty block.
    EXPECT_FALSE(dict.SetMemBuffer("block", bytes, -1));
    EXPECT_EQ(dict.GetString("block"), "bc");
    EXPECT_TRUE(dict.SetMemBuffer("block", nullptr, 0));
    EXPECT_EQ(dict.GetMemPacket("block")->GetDataSize(), 0);
}

TEST(Dict, ValuesCompareByTypeAndContent) {
    const auto number = [](float value) {
        QoDictValue result;
        result.SetFloat(value);
        return result;
    };
    // Floats are equal within a small tolerance: a difference of 0.0000005 is ignored, one of
    // 0.00001 is not.
    EXPECT_TRUE(number(1) == number(1.0000005f));
    EXPECT_FALSE(number(1) == number(1.00001f));

    QoDictValue text;
    text.SetString("a");
    QoDictValue copy = text;
    EXPECT_TRUE(text == copy);
    copy.SetString("b");
    EXPECT_FALSE(text == copy);
    copy.SetMemBuf("a", 1);
    EXPECT_FALSE(text == copy);
    // A memory block equals nothing, not even itself, and the same goes for an empty value. Blocks
    // therefore have to be compared by their bytes.
    EXPECT_FALSE(copy == copy);
    copy.Clean();
    EXPECT_FALSE(copy == copy);
}

TEST(Dict, WalksShareTheCursorWithLookUps) {
    QoDict dict;
    for (const char* key : {"a", "b", "c", "d"}) dict.SetInt(key, 1);
    EXPECT_EQ(Keys(dict), "a b c d ");

    std::string key;
    dict.FirstValue(key);
    EXPECT_EQ(dict.GetInt(key), 1);
    // The cursor stands on "a". Removing it and then "b" moves the cursor on, so the next step
    // gives "c" and neither skips it nor touches a removed value.
    dict.RemoveValue("a");
    dict.RemoveValue("b");
    ASSERT_NE(dict.NextValue(key), nullptr);
    EXPECT_EQ(key, "c");
    // A look-up that finds nothing leaves the cursor at the end, which finishes the walk although
    // "d" was still to come.
    dict.GetInt("absent");
    EXPECT_EQ(dict.NextValue(key), nullptr);
    EXPECT_EQ(Keys(dict), "c d ");
    dict.Clear();
    EXPECT_EQ(dict.NextValue(key), nullptr);
    EXPECT_EQ(Keys(dict), "");
}

TEST(Dict, TravelsInPackets) {
    QoDict dict;
    dict.SetInt("n", 258);
    QoPacket packet;
    Save(dict, packet);
    // The number of values in two bytes, the key's length with its closing zero, the key, the type
    // and the value. High bytes come first: 258 is 1 * 256 + 2.
    const char wire[] =
        "\0\1"
        "\0\2n\0"
        "\2"
        "\0\0\1\2";
    // The literal's own closing zero is not part of the packet.
    EXPECT_EQ(std::string(packet.GetData(), packet.GetDataSize()), std::string(wire, sizeof(wire) - 1));

    dict.SetBool("b", true);
    dict.SetInt64("i", -5000000000);
    dict.SetFloat("f", 1.5f);
    dict.SetString("s", "text");
    dict.SetMemBuffer("m", "a\0b", 3);
    dict.SetMemBuffer("empty block", nullptr, 0);
    dict.GetKey("empty");
    Save(dict, packet);

    QoDict back;
    // Reading merges into what is there: keys the packet lacks stay, and "n" changes from a text
    // to a number.
    back.SetInt("kept", 7);
    back.SetInt("empty", 8);  // an empty value changes nothing
    back.SetString("empty block", "old");
    back.SetString("n", "old");
    packet << back;
    EXPECT_FALSE(packet.IsError());
    EXPECT_EQ(packet.GetUnreadSize(), 0);
    // The blocks are missing from this list because they never compare as equal; their bytes are
    // checked below.
    for (const char* key : {"b", "n", "i", "f", "s"}) EXPECT_TRUE(dict[key] == back[key]) << key;
    char* bytes = nullptr;
    int length = 0;
    ASSERT_TRUE(back.GetMemBuffer("m", bytes, length));
    EXPECT_EQ(std::string(bytes, length), std::string("a\0b", 3));
    ASSERT_TRUE(back.GetMemBuffer("empty block", bytes, length));
    EXPECT_EQ(length, 0);
    EXPECT_EQ(back.GetInt("kept"), 7);
    EXPECT_EQ(back.GetInt("empty"), 8);
}

TEST(Dict, BrokenPacketLeavesWholeValuesOnly) {
    QoDict dict;
    dict.SetInt("a", 1);
    dict.SetString("b", "text");
    dict.SetMemBuffer("c", "bytes", 5);
    QoPacket packet;
    Save(dict, packet);
    const std::string wire(packet.GetData(), packet.GetDataSize());

    for (size_t length = 0; length < wire.size(); ++length) {
        std::string cut = wire.substr(0, length);
        packet.BeginRead(cut.data(), static_cast<int>(length));
        QoDict back;
        packet << back;
        EXPECT_TRUE(packet.IsError());
        // FindKey has to come first, since the index operator would add the missing key.
        EXPECT_TRUE(!back.FindKey("a") || back["a"] == dict["a"]);
        EXPECT_TRUE(!back.FindKey("b") || back["b"] == dict["b"]);
        // "c" is written last, so each cut damages it.
        EXPECT_EQ(back.FindKey("c"), nullptr);
    }

    std::mt19937 random(1);
    for (int i = 0; i < 20000; ++i) {
        std::string broken = wire;
        // Overwrites up to three places, lengths and types among them. No result is expected, as
        // some changes still give a readable packet; reading only has to come to an end without a
        // crash.
        for (int change = 0; change < 3; ++change) broken[random() % broken.size()] = static_cast<char>(random());
        packet.BeginRead(broken.data(), static_cast<int>(broken.size()));
        QoDict back;
        packet << back;
    }
}

TEST(Dict, RefusesMoreValuesThanAPacketCounts) {
    QoDict dict;
    // One more than 32767, the largest signed number in the two bytes of the count. The write
    // fails as a whole and leaves the packet empty.
    for (int i = 0; i < 32768; ++i) dict.SetInt(std::to_string(i), i);
    QoPacket packet(QoPacket::kMaxCapacity);
    packet.BeginWrite();
    packet << dict;
    EXPECT_TRUE(packet.IsError());
    EXPECT_EQ(packet.GetDataSize(), 0);
}
