/*
 * Checks how QoCsv cuts text into records and fields, finds fields by column name, replaces text
 * markers and travels in a QoPacket. Most tests load a string directly and compare the whole table
 * through Content. The packet tests use one operator for both directions: it writes after
 * BeginWrite and reads after BeginRead. Broken input of either kind must leave only whole records.
 */
#include "qo_lib/csv.h"

#include <gtest/gtest.h>

#include <random>

#include "log_capture.h"
#include "qo_lib/packet.h"
#include "temporary_folder.h"

using namespace qo_lib;

// Fields with a "|" behind each, records with a "/".
static std::string Content(const QoCsv& table) {
    std::string content;
    for (int i = 0; i < table.Size(); ++i) {
        for (int j = 0; j < table[i].Size(); ++j) content += std::string(table[i][j].Str()) + "|";
        content += "/";
    }
    return content;
}

TEST(Csv, CutsTextIntoFields) {
    const std::string longLine(5000, 'x');
    // Spaces are kept, carriage returns dropped, and an empty line is a record with one empty
    // field. A quote that is never closed swallows the rest without giving a record. Lines are cut
    // at 4095 characters: the opening quote and 4094 x fit into the first, the closing quote, the
    // comma and 4093 x into the second.
    const struct {
        std::string text, content;
    } cases[] = {
        {"a,\"b,c\",d", "a|b,c|d|/"},
        {" a , b\r\nc,\r\n\r\n", " a | b|/c||/|/"},
        {"\"two\r\nlines, \"\"one\"\" field\",2\nnext", "two\nlines, \"one\" field|2|/next|/"},
        {"\"\",\"\"\"\",\",\",\"a\"b\"c\"", "|\"|,|a\"b\"c|/"},
        {"a\rb,c\r", "ab|c|/"},
        {"1\n\"open,\n2\n3", "1|/"},
        {"\"" + longLine + "\n\"," + longLine + "\nb",
         std::string(4094, 'x') + "\n|" + std::string(4093, 'x') + "|/b|/"},
    };
    for (const auto& [text, content] : cases) {
        QoCsv table;
        // After a plus sign LoadFile takes the rest as the text itself instead of a file's name.
        EXPECT_TRUE(table.LoadFile(("+" + text).c_str())) << text;
        EXPECT_EQ(Content(table), content) << text;
    }
}

TEST(Csv, RefusesABrokenRecordAndKeepsThoseBefore) {
    for (const char* record : {"x\"y\"", "\"y\"x", "x\"a,b\"", "\"a,b\"x"}) {
        LogCapture log;
        QoCsv table;
        EXPECT_FALSE(table.LoadFile((std::string("+\"1\n1\"\n") + record + "\n3").c_str())) << record;
        EXPECT_EQ(Content(table), "1\n1|/");
        // The number counts records, not lines of text: the first record spans two lines, and the
        // broken one after it is still number 2.
        EXPECT_NE(log.Text().find("row 2: CsvFile Format error in line 2!\n"), std::string::npos);
    }
}

TEST(Csv, ReadsFilesOneAfterTheOther) {
    const TemporaryFolder folder;
    QoCsv table;
    EXPECT_TRUE(table.LoadFile(folder.Write("a.csv", "1,2").c_str()));
    // Loading adds to the rows already there, and a failed load leaves them alone. Only Reset
    // empties the table.
    EXPECT_TRUE(table.LoadFile(folder.Write("b.csv", "3").c_str()));
    LogCapture log;
    EXPECT_FALSE(table.LoadFile("none.csv"));
    EXPECT_FALSE(table.LoadFile("+"));
    const std::string lines = log.Text();
    EXPECT_NE(lines.find("Open File (none.csv) error!"), std::string::npos);
    EXPECT_NE(lines.find("Open string (+) error!"), std::string::npos);
    EXPECT_EQ(Content(table), "1|2|/3|/");
    table.Reset();
    EXPECT_EQ(table.Size(), 0);
}

TEST(Csv, FindsFieldsByColumnName) {
    QoCsv table;
    table.LoadFile("+a table\nID,name,rate,name,\n-7x,old,2.5,new,\n4294967295");
    EXPECT_EQ(table.FindLineByStr("rate"), 1);
    // A field has to match as a whole; "rat" is only a part of "rate".
    EXPECT_EQ(table.FindLineByStr("rat"), -1);
    EXPECT_FALSE(table.SetTitleLine(-1));
    // The table has four lines, so 3 is the last valid index.
    EXPECT_FALSE(table.SetTitleLine(4));
    EXPECT_STREQ(table[2]["ID"].Str(), "") << "no title line yet";

    ASSERT_TRUE(table.SetTitleLine(1));
    EXPECT_EQ(table[2]["ID"].Int(), -7);
    // Two columns are called "name", and the later one wins.
    EXPECT_STREQ(table[2]["name"].Str(), "new");
    EXPECT_EQ(table[2]["rate"].Float(), 2.5f);
    EXPECT_TRUE(table[2]["ID"].Bool());
    EXPECT_EQ(table[3]["ID"].Dword(), 4294967295u);
    // The last line has a single field. "rate" is a known column that this line doesn't reach, and
    // it reads as 0 just like an unknown one.
    for (const char* column : {"", "none", "rate"}) EXPECT_EQ(table[3][column].Int(), 0) << column;
}

// Texts by key; an unknown key is its own text. Some of them name themselves or each other.
static const char* Text(const char* key) {
    const std::pair<const char*, const char*> texts[] = {
        {"table_name_1", "Sword"},   {"table_outer", "<$L:name_1$>"}, {"table_self", "$L:self$"},
        {"table_ping", "a$L:pong$"}, {"table_pong", "$L:ping$"},      {"table_double", "$L:double$$L:double$"},
    };
    for (const auto& [name, text] : texts) {
        if (std::string(name) == key) return text;
    }
    return key;
}

TEST(Csv, PutsTextsInPlaceOfMarkers) {
    // The key is the table's name, an underscore and the marker's name. Texts may hold markers
    // themselves, so "outer" becomes "<Sword>". Where a text leads back to its own marker, the
    // field keeps the marker as it was written: "$L:ping$" stays and doesn't become "a$L:ping$". A
    // marker without its closing sign stays too.
    const std::pair<const char*, const char*> cases[] = {
        {"$L:name_1$ hp", "Sword hp"},
        {"$L:outer$ $L:name_1$$L:name_1$", "<Sword> SwordSword"},
        {"\"$L:name_1$, $L:open\"", "Sword, $L:open"},
        {"$L:new$", "table_new"},
        {"$L:self$ $L:name_1$", "$L:self$ Sword"},
        {"$L:ping$", "$L:ping$"},
        {"$L:double$", "$L:double$"},
    };
    for (const auto& [field, text] : cases) {
        QoCsv table;
        EXPECT_TRUE(table.LoadFile((std::string("+") + field).c_str(), &Text, "table"));
        EXPECT_STREQ(table[0][0].Str(), text) << field;
        QoCsv raw;
        // Without a text function the markers are left in place.
        raw.LoadFile((std::string("+") + field).c_str());
        EXPECT_NE(std::string(raw[0][0].Str()).find("$L:"), std::string::npos);
    }
}

TEST(Csv, TravelsInAPacket) {
    QoCsv table;
    table.LoadFile("+ID,name\n1,a\n2", nullptr, "table");
    table.SetTitleLine(0);
    QoPacket packet(1000);
    packet.BeginWrite();
    packet << table;
    const std::string bytes(packet.GetData(), static_cast<size_t>(packet.GetDataSize()));

    QoCsv back;
    back.LoadFile("+old");
    packet.BeginRead();
    packet << back;
    ASSERT_FALSE(packet.IsError());
    packet.BeginWrite();  // the table keeps nothing of the packet
    EXPECT_EQ(Content(back), Content(table));
    EXPECT_STREQ(back[1]["name"].Str(), "a");

    // Whatever is cut off, only whole records arrive.
    for (size_t length = 0; length < bytes.size(); ++length) {
        std::string cut = bytes.substr(0, length);
        packet.BeginRead(cut.data(), static_cast<int>(length));
        packet << back;
        EXPECT_TRUE(packet.IsError());
        // What has arrived must be the beginning of the full content, down to the end of a record.
        EXPECT_EQ(Content(table).compare(0, Content(back).size(), Content(back)), 0);
        // The columns are dropped along with the failed read, although an earlier read may have
        // set them.
        EXPECT_EQ(back.FindColumn("ID"), -1);
    }
}

TEST(Csv, RefusesImpossibleNumbersInAPacket) {
    // A title of -1 stands for none and allows no columns. Otherwise the title must be below the
    // number of lines, and a column's index must lie within the title line, which has one field
    // here. Huge or negative counts are refused.
    const struct {
        int title, lines, columns, column;
        bool isFine;
    } cases[] = {
        {0, 1, 1, 0, true},   {-1, 1, 0, 0, true},         {1, 1, 0, 0, false},  {-2, 1, 0, 0, false},
        {0, 1, 1, 1, false},  {0, 1, 1, -1, false},        {-1, 1, 1, 0, false}, {0, INT32_MAX, 1, 0, false},
        {0, -1, 1, 0, false}, {0, 1, INT32_MAX, 0, false},
    };
    for (const auto& c : cases) {
        QoPacket packet(1000);
        packet.BeginWrite();
        packet.WriteString("path");
        packet.WriteString("");
        // Builds by hand what the table would write, so that single numbers can be wrong. One
        // record with the field "ID" follows, whatever the counts claim.
        for (const int number : {1, c.title, c.lines}) packet.WriteInt(number);
        packet.WriteShort(1);
        packet.WriteString("ID");
        packet.WriteInt(c.columns);
        if (c.columns > 0) {
            packet.WriteString("ID");
            packet.WriteInt(c.column);
        }
        packet.BeginRead();
        QoCsv table;
        packet << table;
        EXPECT_EQ(!packet.IsError(), c.isFine) << c.title << " " << c.lines << " " << c.columns << " " << c.column;
        EXPECT_EQ(table.FindColumn("ID"), c.isFine && c.columns > 0 ? 0 : -1);
    }
}

TEST(Csv, SurvivesAnyBytes) {
    const TemporaryFolder folder;
    std::mt19937 random(1);
    // Repeated commas and quotes come up more often than the rest. The zero in the middle and the
    // one that ends the literal are both drawn as well, since sizeof counts them.
    const char bytes[] = ",,,\"\"\n\r\0ab$L:$\xff";
    for (int round = 0; round < 300; ++round) {
        std::string text;
        for (int i = random() % 200; i >= 0; --i) text += bytes[random() % sizeof(bytes)];
        QoCsv table;
        table.LoadFile(folder.Write("random.csv", text).c_str(), &Text, "table");
        // The text has at most 200 bytes, so this limit catches markers that would make it grow
        // without end.
        EXPECT_LE(Content(table).size(), 100000u);
        table.SetTitleLine(0);
    }
}
