// Each mistake in a table or a setting is told in one line that names its place.

#include <cstring>
#include <set>

#include "common/data/name_filter.h"
#include "qo_lib/log.h"
#include "tests/common/damaged_table.h"
#include "tests/common/rules_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

// It stands outside the fixture because the log's listener captures nothing and could not reach a
// member.
std::vector<std::string> g_complaints;

// Swaps one file at a time for a damaged copy, starts a short-lived host on it and collects what
// the log says. Whether the start succeeds does not matter here, only the messages do.
class TableMistakes : public AssetsTest {
protected:
    // What the rules say when they start with this file in place of the game's.
    const std::vector<std::string>& StartWith(const std::string& file, const std::string& content) {
        // The caller gets a reference to this same list, so the next call overwrites what the last
        // one returned.
        g_complaints.clear();
        WriteFile(file, content);
        qo_lib::qoLog().SetListener([](const char* message) { g_complaints.emplace_back(message); });
        (void)CRulesHost().Start();
        // The listener goes first, so that nothing said later lands in the list. Then the damaged
        // file goes, or it would still be in place when the next case damages another one.
        qo_lib::qoLog().SetListener(nullptr);
        std::filesystem::remove(folder.Path(file));
        return g_complaints;
    }
};

TEST_F(TableMistakes, OfEachKindInEachTableAreToldInOneLine) {
    // The client and the servers have tests for theirs.
    const std::set<std::string> otherTables = {"talent.csv",   "texiao.csv",      "newguide.csv",  "openfunc.csv",
                                               "funcinto.csv", "activityBtn.csv", "pulldown.csv",  "mainEffect.csv",
                                               "fontinfo.csv", "banned_name.csv", "nametable.csv", "zh_nametable.csv"};
    // The tables are found by walking the folder, so a new one is covered without a change here.
    // If the rules do not read it, its name has to join otherTables.
    for (const auto& entry : std::filesystem::directory_iterator(TOLVARNE_ASSETS)) {
        // A path turns into std::string by itself only where the system's paths are made of char.
        const std::string file = entry.path().filename();
        const bool isOfTexts = file.find("message") != file.npos;
        if (entry.path().extension() != ".csv" || isOfTexts || otherTables.count(file)) continue;
        // Each damaged copy means a full start of the rules, so this test grows with the number of
        // tables and kinds of damage.
        for (const SDamagedTable& damaged : CTableDamager(entry.path()).All()) {
            ExpectTold(StartWith(file, damaged.content), damaged);
        }
    }
}

TEST_F(TableMistakes, InFormulasAreToldWithTheirCell) {
    const std::pair<const char*, const char*> columns[] = {
        {"skill.csv", "LaunchTarget"},       {"effect.csv", "BeforeLoadingTmpSelf"},
        {"skillLevel.csv", "needGoldExp"},   {"task.csv", "expFinishReq"},
        {"register.csv", "reward"},          {"markAttr.csv", "attr"},
        {"worldbossinfo.csv", "rewardKill"}, {"campWarPost.csv", "npcValue"},
        {"headtable.csv", "vecShowExpr"},    {"itemtalbe.csv", "m_ReleaseEnd"},
    };
    for (const auto& [file, column] : columns) {
        const CTableDamager table(TOLVARNE_ASSETS "/" + std::string(file));
        // The first formula calls a function that does not exist, the second never closes its
        // parenthesis. The formula is also the text that the complaint has to quote, hence it is
        // passed twice.
        for (const char* formula : {"AddItm(2001,1)", "Level>(2"}) {
            const SDamagedTable damaged = table.WithCell(column, formula, formula);
            ExpectTold(StartWith(file, damaged.content), damaged);
        }
    }
}

TEST_F(TableMistakes, InNumbersAreToldAndWhatIsCorrectIsNot) {
    // A null "told" means that the content is correct and must pass in silence. The cases come in
    // pairs around a limit where there is one: 256 is too large for handMaxCount, while 255 and -1
    // are accepted. Blanks around a number do no harm, but an exponent or a thousands point does.
    const struct {
        const char* file;
        const char* column;
        const char* content;
        const char* told;
    } cases[] = {
        {"evolution.csv", "vecGold", "1.31E+06;2;3;4", "\"1.31E+06\" is not a number"},
        {"evolution.csv", "vecGold", "1;15.000;3;4", "\"15.000\" is not a number"},
        {"evolution.csv", "vecGold", "1;2;3;9999999999", "9999999999 is too large"},
        {"call.csv", "goldCount", "9999999999", "9999999999 is too large"},
        {"vip.csv", "handMaxCount", "256", "256 is too large"},
        {"vip.csv", "handRate", "300|1", "300 is too large"},
        {"task.csv", "lev", "70000", "70000 is too large"},
        {"drop.csv", "DropItem", "2001,256", "256 is too large"},
        {"meetenemy.csv", "OneLvs", "1000", "1000 is too large"},
        {"vip.csv", "handMaxCount", "255", nullptr},
        {"vip.csv", "handMaxCount", "-1", nullptr},
        {"task.csv", "expFinishExe", "AddMoney(5000x)", "\"5000x\" is not a number"},
        {"task.csv", "expFinishExe", "AddMoney(9999999999)", "9999999999 is too large"},
        {"task.csv", "expFinishExe", "AddMoney(5000 + 5)", nullptr},
        {"task.csv", "expFinishExe", "AddMoney( 5000 ); AddMoney(0.5 * 10)", nullptr},
        {"evolution.csv", "vecGold", " 1 ; 2;3;4 ", nullptr},
    };
    for (const auto& [file, column, content, told] : cases) {
        SDamagedTable damaged =
            CTableDamager(TOLVARNE_ASSETS "/" + std::string(file)).WithCell(column, content, told ? told : "");
        // WithCell prepares an expected complaint even for correct content, so it is taken out
        // again.
        if (!told) damaged.told.clear();
        ExpectTold(StartWith(file, damaged.content), damaged);
    }
    // These bytes are not UTF-8: 0xC4 must be followed by a byte from 0x80 to 0xBF, and 0xE3 is
    // not one. The complaint names the row and asks for the encoding, so the list made by WithCell
    // is replaced.
    SDamagedTable damaged = CTableDamager(TOLVARNE_ASSETS "/npc.csv").WithCell("Name", "\xC4\xE3\xBA\xC3", "");
    damaged.told = {"npc.csv, row 2: save the table in UTF-8"};
    ExpectTold(StartWith("npc.csv", damaged.content), damaged);
}

TEST_F(TableMistakes, ALineThatNumbersTheColumnsLosesNoRow) {
    // A leading plus sign marks the text as the table itself and not as the name of a file. In the
    // first case the titles are found below the line of numbers and the row 7,8 follows them. In
    // the second the data stands above the titles with only an empty row below, so the table is
    // refused.
    const std::pair<const char*, bool> cases[] = {
        {"+1,2\nID,count\n7,8\n", true},       // the columns are numbered
        {"+7,8\n9,10\nID,count\n,\n", false},  // sorted with its titles
    };
    for (const auto& [content, isRead] : cases) {
        // A capture for each case keeps the complaint of one from passing for that of the next.
        LogCapture log;
        qo_lib::QoCsv csv;
        ASSERT_TRUE(csv.LoadFile(content));
        EXPECT_EQ(csv.FindTitles("ID"), isRead) << content;
        EXPECT_NE(log.Complaints().find("above all rows"), std::string::npos) << content;
    }
}

TEST_F(TableMistakes, InSettingsAndScriptsAreToldInOneLine) {
    // Where a script has a syntax error, only the start of the message is given, since the rest is
    // the interpreter's own wording. An empty "told" means that the file must still be read
    // without complaint.
    const struct {
        const char* file;
        const char* text;
        const char* damaged;
        std::vector<std::string> told;
    } cases[] = {
        {"game_special.ini", "maxlevel", "maxlevl", {"game_special.ini: there is no \"maxlevel\" in [user]"}},
        {"game_special.ini", "[itembox]", "[itembx]", {"game_special.ini: there is no section [itembox]"}},
        {"game_special.ini", "", "\xEF\xBB\xBF", {}},
        {"game_config.lua", "PVE_Time", "PVE_Tim", {"game_config.lua: PVE_Time must be a number"}},
        {"game_config.lua", "PVE_Time =", "PVE_Time", {"game_config.lua:4:"}},
        {"game_config.lua", "", "\xEF\xBB\xBF", {}},
        {"Lua/items.lua", "function", "functoin", {"Lua/items.lua:"}},
        {"Lua/ai/main.lua", "function", "functoin", {"Lua/ai/main.lua:"}},
        {"Lua/items.lua", "", "\xEF\xBB\xBF", {}},
    };
    for (const auto& [file, text, damaged, told] : cases) {
        std::string content = ReadText(TOLVARNE_ASSETS "/" + std::string(file));
        // Only the first occurrence is replaced. An empty text is found at 0, so the byte order
        // mark is put in front of the file. A text that the file no longer has makes replace
        // throw, which ends the test.
        content.replace(content.find(text), std::strlen(text), damaged);
        ExpectTold(StartWith(file, content), {file + std::string(": ") + damaged, content, told});
    }
}

TEST_F(TableMistakes, AFilterWithoutWordsIsTold) {
    // The first file has a misspelt title, the second is empty and is reported with the words for
    // a file that cannot be opened.
    const std::pair<const char*, const char*> cases[] = {{"Band\nbad\n", "there is no column Banned"},
                                                         {"", "Open File"}};
    for (const auto& [content, told] : cases) {
        LogCapture log;
        WriteFile("banned_name.csv", content);
        CChecker().AddBannedByCsv("banned_name.csv", "Banned");
        EXPECT_NE(log.Complaints().find(told), std::string::npos);
    }
    CChecker checker;
    // The text is split after \xBF because the B and a of "Banned" are hex digits and would be
    // taken into the escape. The mark in front must not hide the column's title.
    checker.AddBannedByCsv(
        "+\xEF\xBB\xBF"
        "Banned\nbad\n",
        "Banned");
    // False means that the name is refused, so the word was read.
    EXPECT_FALSE(checker.CheckBanned("bad"));
}

}  // namespace
