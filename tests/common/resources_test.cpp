/*
 * Loads the game's tables from the assets with a few files replaced by damaged or unusual ones,
 * then checks what is kept, what is refused and what the log says. A test writes its files before
 * it calls Init, since the start is what reads them, and Exit empties the tables again so that
 * another start can follow. The remaining tests call small helpers directly: the configuration
 * script, the checker of banned words, random numbers, the lengths of months and the cutting of
 * UTF-8 text.
 */
#include <climits>
#include <set>

#include "common/data/camp_war_tables.h"
#include "common/data/head_table.h"
#include "common/data/income_tables.h"
#include "common/data/language.h"
#include "common/data/level_tables.h"
#include "common/data/name_filter.h"
#include "common/data/npc_table.h"
#include "common/data/script_config.h"
#include "tests/common/tables_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

using Resources = TablesTest;

// Each case is a start of its own with one damaged file. The log has to hold two texts: the place,
// which is worked out from the content below, and the reason, which is written out in the case.
TEST_F(Resources, ADamagedRowFailsTheStartAndTheLogNamesIt) {
    const struct {
        std::string file;
        const char* content;  // the last row is the damaged one, and its first cell the id
        const char* reason;
    } cases[] = {
        {"mapinfo.csv", "ID,effect,effectX\n7,a;b,1;2;3", "effect.size not agreement where id = 7"},
        {"vip.csv", "ID\n63\n64", "vip lv max lv error: 64"},
        {"vip.csv", "ID,handRate\n1,1|70;3", "open vip.csv error"},
        {"vip.csv", "ID,handRate\n1,1|2000000000;2|2000000000", "open vip.csv error"},
        {"npc.csv", "ID,colorSkillId\n1,1;2;3;4\n2,1;2;3", "[NPC]"},
        {"drop.csv", "ID,DropItem\n1,\"1,2,3\"", "DropItem size error"},
        {"drop.csv", "ID,CountRateID\n1,\"1,2,3\"", "CountRateID size error"},
        {"drop.csv", "ID,TwoitemRate\n1,\"1,2\"", "TwoitemRate size error"},
        {"task.csv", "ID,showRewardIcon,showRewardNum\n3,1;2,5",
         "showRewardNum.size != showRewardIcon.size where id = 3"},
        {"worldbossinfo.csv", "ID,rewardKillIcon\n1,1", "rewardKillIcon.size != rewardKillNum.size where id = 1"},
        {"worldbossinfo.csv", "ID,rewardPartNum\n1,1", "rewardPartIcon.size != rewardPartNum.size where id = 1"},
        {"worldbossreward.csv", "ID,rank\n1,5\n2,5", "worldbossreward rank error where id = 2"},
        {"worldbossreward.csv", "ID,rank,rewardIcon\n1,5,1", "rewardIcon.size != rewardNum.size where id = 1"},
        {"orvikreward.csv", "ID,rank\n1,2147483647\n2,4", ": orvikreward rank error where id = 2"},
        {"pveorvikreward.csv", "ID,rank,rewardId\n1,5,1", "pveorvikreward.csv load error !!! rewardId.size"},
        {"pveorvikuptopreward.csv", "ID\n10000\n10001", "rank error where id = 10001"},
        {"markAttr.csv", "ID,needlevel,notopendesc\n1,1;2,a", "needlevel.size != notopendesc.size"},
        {"markAttr.csv", "ID,needlevel,notopendesc,opendesc\n1,1;2,a@b,a;b", "needlevel.size != opendesc.size"},
        {"markAttr.csv", "ID,needlevel,notopendesc,opendesc\n1,1,a,b", "needlevel.size != attr.size"},
        {"campWar.csv", "ID,connectCity,connectTag\n1,2;3,9", "connectCity.size != connectTag.size where id = 1"},
        {"campWar.csv", "ID,camp,isMainCity\n1,2,1\n2,2,1", "campwar miancity is not only 1 error"},
        {"campWar.csv", "ID,camp,isMainCity\n1,4,1", "main city has no camp"},
        {"campWarPost.csv", "ID,rewardIcon,color\n1,1,1;2;3", "rewardIcon.size != rewardNum.size where id = 1"},
        {"campWarPost.csv", "ID,color\n1,1;2", "color.size != 3 where id = 1"},
        {"headtable.csv", "ID\n100\n101", "load Headtable.csv error"},
        {"growth.csv", "ID\n127\n128", "growth id > 128"},
    };
    for (const auto& [file, content, reason] : cases) {
        SCOPED_TRACE(file + ": " + content);
        const std::string rows = content;
        // The closing line break is added only here, so that counting the breaks in the content
        // gives the index of its last row.
        WriteFile(file, rows + "\n");
        LogCapture capture;
        EXPECT_FALSE(Init());
        const std::string log = capture.Text();
        const std::string place = qo_lib::CA("line = %d, id = %d, file = %s", qo_lib::GetCharCountInStr(content, '\n'),
                                             std::stoi(rows.substr(rows.rfind('\n'))), file.c_str());
        EXPECT_NE(log.find(place), std::string::npos) << log;
        EXPECT_NE(log.find(reason), std::string::npos) << log;
        // Exit is needed after a failed start too, because that start leaves tables loaded.
        // Without the removal of the file, the next case would still meet this damage.
        Exit();
        std::filesystem::remove(folder.Path(file));
    }
}

// A start that fails at drop.csv does not undo what it has loaded: the npc table stays filled
// while the level and head tables are still empty. It takes Exit to clear the rest.
TEST_F(Resources, AFailedStartKeepsTheEarlierTablesUntilTheExit) {
    WriteFile("drop.csv", "no header\n");
    EXPECT_FALSE(Init());
    EXPECT_NE(ResFindNpc(101), nullptr);
    EXPECT_EQ(ResFindUserUpLevelInfo(1), nullptr);
    EXPECT_EQ(ResAllShowHead(), nullptr);
    Exit();
    EXPECT_EQ(ResFindNpc(101), nullptr);

    LogCapture log;
    // The argument is put before the name of the language table, so a prefix without such a file
    // fails the start.
    EXPECT_FALSE(Init("xx_"));
    EXPECT_NE(log.Text().find("Add language table 'xx_message.csv' FAILED"), std::string::npos);
}

TEST_F(Resources, ARestartBeginsAfreshInAnotherLanguage) {
    WriteFile("worldbossreward.csv", "ID,day,rank\n1,3,10\n");  // one weekday: its ranks must not run on
    // Both starts read these files. If the last rank outlived Exit, the second start would compare
    // 10 with 10, and worldbossreward.csv refuses equal ranks, as the case with 5 and 5 shows.
    WriteFile("orvikreward.csv", "ID,rank\n2,10\n");
    ASSERT_TRUE(Init());
    const std::string english = ResFindNpc(101)->name;
    const std::array<int, 3> capitals = g_campMain;
    // Guards the comparisons below: if the capitals were zero from the beginning, neither the
    // clearing nor the refilling would prove anything.
    EXPECT_NE(capitals[2], 0);

    Exit();
    EXPECT_TRUE(GetResAllNpc().empty());
    EXPECT_TRUE(GetAllGrow(0).empty());
    EXPECT_EQ(g_campMain, (std::array{0, 0, 0}));
    EXPECT_EQ(GetGameSpecialIni(), nullptr);
    // A text that is not found comes back as its own key, so this shows that the language table is
    // gone.
    EXPECT_STREQ(LanStringFind("table_npc_101"), "table_npc_101");

    ASSERT_TRUE(Init("zh_"));
    EXPECT_NE(ResFindNpc(101)->name, english);
    EXPECT_EQ(g_campMain, capitals);
}

TEST_F(Resources, SettingsComeFromTheIniAndAMissingOneIsZero) {
    WriteFile("game_special.ini",
              "[user]\nmaxlevel=200\nbasebp=200\nlevelbp=Level*2\nfuryRate=0.5\n[group]\nneedClearLuck=yes\n"
              "[itembox]\ngold_expend_ten=9\nrmb_lottery_time=60\n[raids]\nitemId=70000\n");
    ASSERT_TRUE(Init());
    EXPECT_EQ(GetRoleMaxLevel(), 200);
    // The value ends up in a signed byte: 200 - 256 = -56.
    EXPECT_EQ(GetBaseBp(), -56);
    EXPECT_EQ(GetLevelBp(), "Level*2");
    EXPECT_EQ(GetHpToFuryRate(), 0.5f);
    EXPECT_EQ(GetLottery().goldPriceTen, 9);
    EXPECT_EQ(GetLottery().diamondWait, 60u);
    // 70000 is more than 16 bits hold, and it must arrive whole.
    EXPECT_EQ(GetRaidsId(), 70000);
    // The word "yes" does not switch this flag on.
    EXPECT_FALSE(g_bNeedClearGroupLuck);
    EXPECT_EQ(GetCodeVersion(), 0);
    // The file exists but lacks this setting, so the hour becomes 0 while the tables are loaded.
    // Exit then sets it to 5.
    EXPECT_EQ(CROSS_DAY_HOUR, 0);
    Exit();
    EXPECT_EQ(CROSS_DAY_HOUR, 5);
}

// The second script fails after it has already assigned buylevel = 1. The values are compared
// after that failure, so BuyTipsLevel must still be the 7 of the first script.
TEST_F(Resources, TheConfigurationScriptSetsAllValuesOrNone) {
    WriteFile("a.lua",
              "maxstarlevel = 0 talentOpenColor = -1 recharegeActivityTime = 2 CrePosOffsetY = {10, -20.9}\n"
              "buylevel = 7.9 battletalktime = 0.25 Explore_sd = '1|2' Explore_ath = {}");
    WriteFile("broken.lua", "buylevel = 1 error('no')");
    ASSERT_TRUE(CGsCfg::LoadConfig("a.lua"));
    EXPECT_FALSE(CGsCfg::LoadConfig("broken.lua"));
    // The script's 0 for maxstarlevel and -1 for talentOpenColor are not taken over; 5 and 4 stand
    // in their place. The missing maxcolorlevel becomes 16.
    EXPECT_EQ(CGsCfg::maxstarlevel, 5);
    EXPECT_EQ(CGsCfg::maxcolorlevel, 16);
    EXPECT_EQ(CGsCfg::talentOpenColor, 4);
    // The script's 2 is multiplied by 60.
    EXPECT_EQ(CGsCfg::recharegeActivityTime, 120);
    // Fractions are cut towards zero, so -20.9 becomes -20, and the eight places the script leaves
    // out are 0.
    EXPECT_EQ(CGsCfg::CrePosOffsetY, (std::array<int, 10>{10, -20}));
    EXPECT_EQ(CGsCfg::BuyTipsLevel, 7);
    EXPECT_EQ(CGsCfg::battletalktime, 0.25);
    EXPECT_EQ(CGsCfg::Explore_sd, "1|2");
    // An empty Lua table where a string is expected gives an empty string.
    EXPECT_EQ(CGsCfg::Explore_ath, "");
    EXPECT_EQ(CGsCfg::PVE_Time, 0);
    EXPECT_TRUE(CGsCfg::LoadConfig("game_config.lua"));
}

// CheckBanned returns true for a text that may be used and false for one that contains a banned
// word.
TEST_F(Resources, BannedWordsAreFoundAcrossSpaces) {
    CChecker checker;
    checker.AddBannedByCsv("missing.csv", "Banned");
    // An argument that begins with '+' is the table itself instead of a file name. This one has no
    // column "Banned", so like the missing file it adds no word.
    checker.AddBannedByCsv("+Other\nab\n", "Banned");
    EXPECT_TRUE(checker.CheckBanned("ab"));

    // Row 2 has an empty word. It must not be added, since an empty word is contained in every
    // text.
    checker.AddBannedByCsv("+title\nID,Banned\n1,ab\n2,\n3,x y\n", "Banned");
    // Spaces in the text are passed over, so "a b" hits "ab", and a banned word with a space is
    // found as it stands. Tabs are not passed over, capitals count as different letters, and "xy"
    // does not hit "x y".
    for (const char* text : {"xaby", "a b", "a  b", "x y"}) EXPECT_FALSE(checker.CheckBanned(text)) << text;
    for (const char* text : {"", "A B", "a\tb", "xy", "Banned"}) EXPECT_TRUE(checker.CheckBanned(text)) << text;
}

TEST_F(Resources, RandomNumbersReachBothBoundsOfAnyRange) {
    std::set<int> seen;
    for (int draw = 0; draw < 200; ++draw) seen.insert(RandomNumber(-1, 1));
    EXPECT_EQ(seen, (std::set{-1, 0, 1}));
    EXPECT_EQ(RandomNumber(5, 5), 5);
    // With the bounds the wrong way round, the first one is returned.
    EXPECT_EQ(RandomNumber(5, 4), 5);
    // This range has 2^32 values, a count that does not fit into 32 bits. The draw must not
    // collapse to the upper bound.
    EXPECT_LT(RandomNumber(INT_MIN, INT_MAX), INT_MAX);
}

TEST_F(Resources, MonthsHaveTheirLengths) {
    EXPECT_EQ(GetMonthDays(2016, 2), 29);
    EXPECT_EQ(GetMonthDays(2015, 2), 28);
    EXPECT_EQ(GetMonthDays(2015, 12), 31);
}

TEST_F(Resources, ATextIsCutBetweenCharacters) {
    const struct {
        const char* text;
        // Counted in bytes, while the next field counts characters: each of the three umlauts
        // takes two bytes, so keeping two of them uses 4. In the mixed text 1 + 3 + 4 bytes make
        // 8.
        unsigned length;
        int characters;
        const char* kept;
        int usedBytes;
    } cases[] = {
        {"äöü", 6, 2, "äö", 4}, {"äöü", 6, 3, "äöü", -1},           {"a勇😀b", 9, 3, "a勇😀", 8},
        {"abc", 3, 0, "", 0},   {"a\x80xyz", 5, 2, "a\x80xyz", -1}, {"a\xe5", 99, 2, "a\xe5", -1},
    };
    for (const auto& [text, length, characters, kept, usedBytes] : cases) {
        // The -1 shows whether the function has written to it. It stays when nothing is cut off,
        // and also when the text is malformed: a stray continuation byte, or a lead byte whose
        // followers are missing, gives the text back unchanged.
        int used = -1;
        EXPECT_EQ(GetUTF8PartString(text, length, characters, used), kept);
        EXPECT_EQ(used, usedBytes) << text;
    }
}

}  // namespace
