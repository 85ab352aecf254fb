/*
 * Pins down how the ini reader treats odd lines, how values convert, and what is written back.
 * Most tests load a text, flatten the document with Content and compare one string, so the order
 * of sections and entries is checked too. A leading "+" makes LoadFile take the rest as the text
 * itself instead of a path.
 */
#include "qo_lib/ini.h"

#include <gtest/gtest.h>

#include <random>

#include "temporary_folder.h"

using namespace qo_lib;

// What SaveAs would write, without its quotes and with a blank for each line end.
static std::string Content(const QoIni& ini) {
    std::string content;
    for (const auto& section : ini.Sections()) {
        content += "[" + section->name + "] ";
        // NextEntry takes no argument: the section keeps the position itself, so two walks through
        // one section must not overlap.
        for (const QoEntry* entry = section->FirstEntry(); entry; entry = section->NextEntry()) {
            content += entry->key + "=" + entry->value + " ";
        }
    }
    return content;
}

TEST(Ini, ReadsLinesByItsOwnRules) {
    // Among the rules: a line splits at its first "=", a word without one is its own value, and a
    // semicolon cuts even inside quotes. Entries above the first section are dropped. A repeated
    // section continues the earlier one, and a repeated key changes in place, while K and k are
    // two keys.
    const struct {
        const char* text;
        const char* content;
    } cases[] = {
        {"above=1\n[a]\nk = v \r\n\tflag\r\nk2=x=y\nempty=", "[a] k=v flag=flag k2=x=y empty= "},
        {"[a]\nname = \"Hello; world\"\nn=\"a\"b\" c\"", "[a] name=Hello n=ab c "},
        {"[a]\nkey = a[1]\nk=v", "[a] [1] k=v "},
        {"[a]\n[]\n]b[\n[c\nk=v", "[a] k=v "},
        {"text [ a ] more\nk=v", "[ a ] k=v "},
        {"[a]\nk=1\nm=1\n[b]\n[a]\nk=2\nn=3", "[a] k=2 m=1 n=3 [b] "},
        {"[a]\n=v\n;k=v\n \t\n\nK=1\nk=2\rlost", "[a] K=1 k=2 "},
    };
    for (const auto& [text, content] : cases) {
        QoIni ini;
        EXPECT_TRUE(ini.LoadFile((std::string("+") + text).c_str()));
        EXPECT_EQ(Content(ini), content) << text;
    }
}

TEST(Ini, CutsLongLinesAndStartsTheNextOneAfresh) {
    QoIni ini;
    ini.LoadFile(("+[a]\nk=" + std::string(3000, 'x') + "\nn=1").c_str());
    // "k=" and 1021 letters make 1023 characters. The rest of the line is dropped and not taken
    // for a line of its own.
    EXPECT_EQ(Content(ini), "[a] k=" + std::string(1021, 'x') + " n=1 ");
}

TEST(Ini, ConvertsValuesAndNamesWhatIsMissing) {
    QoIni ini;
    ini.LoadFile("+[a]\nn=-300x\nu=4000000000\nf=1.5\nyes=yes\non=True \none=1");
    int n = 7;
    EXPECT_TRUE(ini.GetEntry("a", "n", &n));
    EXPECT_EQ(n, -300);
    // Only the low byte remains: -300 + 512 = 212.
    EXPECT_EQ(static_cast<unsigned char>(ini["a"]["n"]), 212);
    // Too large for a signed int, so it must not be read through one.
    EXPECT_EQ(static_cast<unsigned int>(ini["a"]["u"]), 4000000000u);
    EXPECT_EQ(static_cast<float>(ini["a"]["f"]), 1.5f);
    EXPECT_FALSE(static_cast<bool>(ini["a"]["yes"]));
    EXPECT_TRUE(static_cast<bool>(ini["a"]["on"]) && static_cast<bool>(ini["a"]["one"]));

    EXPECT_FALSE(ini.GetEntry("a", "none", &n));
    // A missing entry overwrites the variable with zero; the -300 from above does not survive.
    EXPECT_EQ(n, 0);
    EXPECT_STREQ(ini.GetError(), "Can not find the Entry:none");
    std::string text = "old";
    EXPECT_FALSE(ini.GetEntry("b", "n", &text));
    EXPECT_EQ(text, "");
    EXPECT_STREQ(ini.GetError(), "Can not find the Section:b");
    EXPECT_STREQ(ini.GetEntry("b", "n"), "");
    EXPECT_EQ(static_cast<int>(ini["b"]["n"]), 0);
}

TEST(Ini, SavedDocumentReadsBackTheSame) {
    const TemporaryFolder folder;
    const std::string path = folder.Path("saved.ini");
    QoIni ini;
    // The blanks at both ends survive because values are saved in quotes.
    ini.SetEntry("a", "text", " with blanks ");
    ini.SetEntry("a", "yes", true);
    ini.SetEntry("b", "small", static_cast<unsigned char>(200));
    ini.SetEntry("b", "big", 4000000000u);
    ini.SetEntry("b", "part", 1.5f);
    ini.SetEntry("b", "gone", 1);
    ini.DelEntry("b", "gone");
    ini.SetEntry("c", "gone", 1);
    ini.DelSection("c");
    ASSERT_TRUE(ini.SaveAs(path.c_str()));
    EXPECT_EQ(folder.Read("saved.ini"),
              "[a]\r\ntext = \" with blanks \"\r\nyes = \"true\"\r\n"
              "[b]\r\nsmall = \"200\"\r\nbig = \"4000000000\"\r\npart = \"1.500000\"\r\n");
    QoIni back;
    ASSERT_TRUE(back.LoadFile(path.c_str()));
    EXPECT_EQ(Content(back), Content(ini));
}

TEST(Ini, FailsWithAReason) {
    const TemporaryFolder folder;
    QoIni ini;
    ini.SetEntry("a", "k", 1);
    // A missing file, an empty one and an empty text after the "+" all count as not opened, and
    // the document keeps what it had.
    for (const std::string& path : {folder.Path("none.ini"), folder.Write("empty.ini", ""), std::string("+")}) {
        EXPECT_FALSE(ini.Merge(path.c_str()));
        EXPECT_EQ(ini.GetError(), "Can not open file:" + path);
    }
    EXPECT_EQ(Content(ini), "[a] k=1 ");
    EXPECT_FALSE(ini.SaveAs(folder.Path("none/x.ini").c_str()));
    // This device can be opened but refuses what is written, so success has to depend on the
    // writing as well.
    EXPECT_FALSE(ini.SaveAs("/dev/full")) << "a full disk";
}

TEST(Ini, SurvivesAnyBytes) {
    const TemporaryFolder folder;
    std::mt19937 random(1);
    // The size includes the closing zero, so zeros are drawn twice as often as a blank. They need
    // a real file, as a text given by pointer would end at the first one.
    const char bytes[] = "[]=;\"\r\n\n\0 ab\t\xff";
    for (int round = 0; round < 300; ++round) {
        std::string text = "[a]\n";
        for (int i = 0; i < 2000; ++i) text += bytes[random() % sizeof(bytes)];
        QoIni ini;
        EXPECT_TRUE(ini.LoadFile(folder.Write("random.ini", text).c_str()));
    }
}
