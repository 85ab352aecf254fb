/*
 * Tests the text table in two ways: the first tests use small tables written inline, the last two
 * go through the real files. Lookups are compared by address as well as by content, because an
 * unknown key comes back as the very pointer that was passed in. This is also how a missing text
 * is found in the real tables. Formatting is tested apart from the table, with mismatched and
 * missing arguments included.
 */
#include "common/data/language.h"

#include <map>
#include <regex>

#include "qo_lib/csv.h"
#include "tests/common/tables_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

using Language = TablesTest;

TEST_F(Language, AKeysFirstTextWinsAndAnUnknownKeyIsItsOwnText) {
    const char* const key = "hello";
    EXPECT_EQ(LanStringFind(key), key);
    ASSERT_TRUE(LanStringTableAdd("+STRID,LAN\nhello,Hi\n", "table"));
    // The prefix becomes part of the key: the text is stored under table_hello, so the bare hello
    // is still unknown.
    EXPECT_EQ(LanStringFind(key), key);
    const char* const text = LanStringFind("table_hello");

    LogCapture log;
    // A leading plus marks the string as the table itself instead of a file name. The columns are
    // found by their names, so their order may change. A repeated key is logged and skipped, but
    // the rows after it are still read.
    ASSERT_TRUE(LanStringTableAdd("+LAN,STRID\nHo,table_hello\nBye,bye\n"));
    EXPECT_NE(log.Text().find("id table_hello dup."), std::string::npos);
    EXPECT_EQ(LanStringFind("table_hello"), text);
    EXPECT_STREQ(text, "Hi");
    EXPECT_STREQ(LanStringFind("bye"), "Bye");
    EXPECT_FALSE(LanStringTableAdd("+ID,LAN\n1,x\n"));
}

TEST_F(Language, WhatTheServersWriteIsToldAndOtherTextsStay) {
    ASSERT_TRUE(LanStringTableAdd("+STRID,LAN\nTOLD_RANK,\"%s of %s.\"\nOTHER,no\n"));
    // The key and its arguments are split at the bars. A missing argument becomes empty, and a %s
    // inside an argument is not filled again. OTHER has a text and is still returned as it stands.
    for (const auto& [text, told] : {std::pair{"TOLD_RANK|7|80", "7 of 80."},
                                     {"TOLD_RANK|%s", "%s of ."},
                                     {"TOLD_UNKNOWN|7", "TOLD_UNKNOWN|7"},
                                     {"OTHER", "OTHER"},
                                     {"", ""}}) {
        EXPECT_EQ(TellText(text), told);
        // AsWritten protects a text that merely looks like a key with arguments, so that it is
        // shown unchanged.
        EXPECT_EQ(TellText(AsWritten(text)), text);
    }
}

TEST_F(Language, FormatsPrintWhatFitsAndKeepTheRest) {
    // A placeholder whose argument has the wrong type is printed as it stands but still uses that
    // argument up, so the last %d of the fourth case gets 3. Unsupported ones such as %n use up
    // nothing, which leaves the 4 for %d. A huge width is cut to 255, while a long string is kept
    // whole.
    const std::pair<std::string, std::string> cases[] = {
        {FormatText("%s has %d%%", std::string("Wren"), uint8_t{7}), "Wren has 7%"},
        {FormatText("%02d:%-3d|%+d|%5.1f|%.2s|%c", 5, 6, 7, 2.25f, "abc", 'x'), "05:6  |+7|  2.2|ab|x"},
        {FormatText("%u %#x %lld %llu", -1, 255, INT64_MIN, UINT64_MAX),
         "4294967295 0xff -9223372036854775808 18446744073709551615"},
        {FormatText("%s %d %f %d", 1, "a", 2, 3), "%s %d %f 3"},
        {FormatText("%d %5d", 1), "1 %5d"},
        {FormatText("%'d %'d %'d %+'d", 999, 1000, -1234567, 123456), "999 1,000 -1,234,567 +123,456"},
        {FormatText("none", 1, "spare"), "none"},
        {FormatText("%n %p %*d %1$s 5%! %d%", 4), "%n %p %*d %1$s 5%! 4%"},
        {FormatText("[%s]", static_cast<const char*>(nullptr)), "[]"},
        {FormatText("%s", "%d"), "%d"},
        {FormatText("%99999999999d", 1), std::string(254, ' ') + "1"},
        {FormatText("%s", std::string(5000, 'a')), std::string(5000, 'a')},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

// The letters of each text's placeholders, by key.
std::map<std::string, std::string> Placeholders(const std::string& file) {
    // Skips flags, width and length, and captures the letter: "%s has %5d%%" gives s, d and a
    // percent sign, which is dropped below.
    static const std::regex kPlaceholder("%[-+#'0-9.]*[hl]*([a-zA-Z%])");
    std::map<std::string, std::string> letters;
    qo_lib::QoCsv csv;
    EXPECT_TRUE(csv.LoadFile(file.c_str())) << file;
    // Row 0 holds the column names.
    for (int row = 1; row < csv.Size(); ++row) {
        const std::string key = csv[row][0].Str();
        if (key.empty()) continue;
        EXPECT_TRUE(letters.emplace(key, "").second) << key << " stands twice in " << file;
        EXPECT_EQ(csv[row].Size(), 2) << key << " in " << file << ": a text with a comma needs quotes";
        const std::string text = csv[row].Size() > 1 ? csv[row][1].Str() : "";
        for (std::sregex_iterator found(text.begin(), text.end(), kPlaceholder), end; found != end; ++found) {
            if ((*found)[1] != "%") letters[key] += (*found)[1];
        }
    }
    return letters;
}

TEST_F(Language, BothLanguagesHaveTheSameKeysAndPlaceholders) {
    for (const std::string file : {"message.csv", "message_table.csv", "message_ui.csv"}) {
        const auto english = Placeholders(file);
        const auto chinese = Placeholders("zh_" + file);
        std::vector<std::pair<std::string, std::string>> unmatched;
        // Both maps are sorted, as the algorithm requires. A key is unmatched if one side lacks it
        // or if the letters differ, even just in order, since arguments are taken by position. In
        // the second case it is reported twice, once for each language.
        std::set_symmetric_difference(english.begin(), english.end(), chinese.begin(), chinese.end(),
                                      std::back_inserter(unmatched));
        for (const auto& [key, letters] : unmatched) ADD_FAILURE() << file << ": " << key << " (" << letters << ")";
    }
}

TEST_F(Language, EveryKeyThatATableNamesHasAText) {
    ASSERT_TRUE(LanStringTableAdd("message_table.csv", "table"));
    // Passed to LoadFile in place of the real lookup, to test the keys it meets. The returned text
    // is of no interest here.
    const auto check = [](const char* key) {
        EXPECT_NE(LanStringFind(key), key) << "has no text";
        return "";
    };
    for (const auto& file : std::filesystem::directory_iterator(TOLVARNE_ASSETS)) {
        if (file.path().extension() != ".csv") continue;
        EXPECT_TRUE(qo_lib::QoCsv().LoadFile(file.path().filename().c_str(), check, "table")) << file.path();
    }
}

}  // namespace
