/*
 * Pins down the edge cases of the text, random number and line reading helpers. Most tests run
 * through a table of inputs with their expected results, so a new case is usually one more row.
 * The random tests check bounds and frequencies instead of single values.
 */
#include "qo_lib/util.h"

#include <gtest/gtest.h>

#include <climits>
#include <cstring>

using namespace qo_lib;

TEST(Util, FormatsIntoTheSharedBuffer) {
    EXPECT_STREQ(CA("%d %s", 5, "a"), "5 a");
    // The number is padded to 3000 characters, and the result is cut to 2047.
    EXPECT_EQ(std::strlen(CA("%3000d", 1)), 2047u);
}

TEST(Util, RandomNumbersStayInTheirBounds) {
    const struct {
        // The upper bound is excluded. If it is below the lower one, the distance still counts
        // upwards from the lower: 2 and 5 give 5 to 7. Equal bounds give that number.
        int upper, lower, least, greatest;
    } cases[] = {{5, 2, 2, 4}, {2, 5, 5, 7}, {-3, -5, -5, -4}, {4, 4, 4, 4}};
    for (const auto& [upper, lower, least, greatest] : cases) {
        bool hasLeast = false, hasGreatest = false;
        for (int i = 0; i < 1000; ++i) {
            const int value = qoRandom(upper, lower);
            ASSERT_TRUE(value >= least && value <= greatest) << value;
            hasLeast |= value == least;
            hasGreatest |= value == greatest;
            ASSERT_GE(qoRandom(), 0);
            // The distance between these bounds is 4294967295, more than an int can hold.
            ASSERT_GE(qoRandom(INT_MAX, INT_MIN), INT_MIN);
        }
        EXPECT_TRUE(hasLeast && hasGreatest) << upper << " " << lower;
    }
}

TEST(Util, ProbabilityDecidesHowOften) {
    const struct {
        double probability;
        int least, greatest;
    } cases[] = {{0, 0, 0}, {0.0000005, 0, 0}, {-1, 0, 0}, {0.25, 2200, 2800}, {1, 10000, 10000}};
    // A fixed seed makes the hits repeatable. Of 10000 tries at 0.25 about 2500 hit, with a
    // standard deviation of 43, so the limits are wide.
    qoRandomSeed(1);
    for (const auto& [probability, least, greatest] : cases) {
        int hits = 0;
        for (int i = 0; i < 10000; ++i) hits += GetProb(probability);
        EXPECT_TRUE(hits >= least && hits <= greatest) << probability << ": " << hits;
    }
}

TEST(Util, CountsCharacters) {
    const struct {
        std::string text;
        // The first byte alone decides how many bytes a character takes. What follows is not
        // checked, so the dots after f8 pass, and a character cut off at the end still counts.
        int count;  // -1: broken
    } cases[] = {
        {"", 0},
        {"abc", 3},
        {"\xe4\xb8\xad\xe6\x96\x87", 2},
        {"\xc3\xa4\xf0\x9f\x98\x80!", 3},
        {"\x80", -1},
        {"\xfe", -1},
        {"\xf8....a", 2},
        {"\xfc.....a", 2},
        {"\xe4", 1},
    };
    for (const auto& [text, count] : cases) {
        int counted = 10;
        EXPECT_EQ(GetUTF8Size(text.data(), static_cast<int>(text.size()), counted), count >= 0) << text;
        // The count is added to what the variable held, and a broken text adds nothing.
        EXPECT_EQ(counted, 10 + std::max(count, 0)) << text;
    }
    EXPECT_EQ(GetCharCountInStr("a,b,,", ','), 3);
    EXPECT_TRUE(IsZero(-0.0000009f));
    EXPECT_FALSE(IsZero(0.000002f));
}

TEST(Util, SplitsAtAnySeparator) {
    using Texts = std::vector<std::string>;
    const struct {
        const char* text;
        Texts all, filled;
    } cases[] = {
        {"1,,2", {"1", "", "2"}, {"1", "2"}},
        {"1;2,", {"1", "2", ""}, {"1", "2"}},
        {"", {""}, {}},
    };
    for (const auto& [text, all, filled] : cases) {
        Texts pieces;
        SplitString(text, pieces, ",;", false);
        EXPECT_EQ(pieces, all) << text;
        // New pieces go behind those already there, hence the size plus one below.
        pieces = {"old"};
        SplitString(text, pieces, ",;", true);
        EXPECT_EQ(pieces.size(), filled.size() + 1) << text;
        pieces.erase(pieces.begin());
        EXPECT_EQ(pieces, filled) << text;
    }
    std::vector<int> numbers;
    SplitString("a,7,", numbers, ",", false);
    // Texts that are no number, and empty ones, become 0.
    EXPECT_EQ(numbers, (std::vector<int>{0, 7, 0}));
    std::vector<float> rates;
    SplitString("1.5|-2", rates, "|", true);
    EXPECT_EQ(rates, (std::vector<float>{1.5f, -2.0f}));
}

TEST(Util, CopiesAndTrimsTexts) {
    char target[] = "xxxxxx";
    qo_strncpy(target, 5, "ab\0cd", 4);
    // The zero in the source ends the copy, and the rest of the 4 bytes is filled with zeros. The
    // bytes behind them stay.
    EXPECT_EQ(std::string(target, 6), std::string("ab\0\0xx", 6));

    char line[] = " \t a b\rc";
    // The text ends at the carriage return. The result is 5, not the 3 characters that are left.
    EXPECT_EQ(GetZero(line), 5);
    EXPECT_STREQ(line, "a b");

    std::string text = "\t a b ";
    EXPECT_EQ(GetAllZero(text), "a b");
    EXPECT_EQ(text, "a b");
}

TEST(Util, ReadsLinesFromMemory) {
    // A carriage return vanishes only before a line feed. The last line is longer than the limit
    // of 3, so its "f" is dropped and does not come as a line of its own.
    const std::string bytes = "ab\r\ncd\n\n\re\rf";
    COnlyForQoRead lines(bytes.data(), bytes.size());
    char line[4] = {};
    // A limit of 0 succeeds without using up the first line.
    EXPECT_TRUE(lines.GetLine(line, 0));
    for (const char* expected : {"ab", "cd", "", "\re\r"}) {
        EXPECT_TRUE(lines.GetLine(line, 3));
        EXPECT_STREQ(line, expected);
    }
    EXPECT_FALSE(lines.GetLine(line, 3));
    EXPECT_FALSE(COnlyForQoRead(nullptr, 5).GetLine(line, 3));
}
