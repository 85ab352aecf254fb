// Mistakes in the game's data are told when the servers start: those in their own tables, and ids that no table has.

#include <gtest/gtest.h>

#include "localserver/local_servers.h"
#include "tests/common/damaged_table.h"
#include "tests/common/test_clock.h"
#include "tests/qo_lib/temporary_folder.h"

namespace localserver {
namespace {

// The log listener captures nothing, so its lines are collected outside the fixture.
std::vector<std::string> g_complaints;

class AssetCheckTest : public testing::Test {
protected:
    // What the servers say when they start with this file in place of the game's.
    const std::vector<std::string>& StartWith(const std::string& file, const std::string& content) {
        // The result refers to this one list, so it holds only until the next call and has to be
        // compared before then.
        g_complaints.clear();
        // Each call gets a folder of its own, so a damaged file from one case can't be found by
        // the next.
        const TemporaryFolder folder;
        // The test may write Lua/seven_days.lua, which needs its folder to exist.
        std::filesystem::create_directory(folder.Path("Lua"));
        // An empty name leaves the game's data as it is.
        if (!file.empty()) folder.Write(file, content);
        // Declared after the folder, the servers are destroyed before it is. Since a reference is
        // returned, lines they log while ending are in the result too.
        LocalServers servers;
        Settings settings{TOLVARNE_ASSETS, folder.Path(), {}, TestClock::Milliseconds, TestClock::Seconds, 10};
        settings.logListener = [](const char* message) { g_complaints.emplace_back(message); };
        servers.Start(settings);
        return g_complaints;
    }

    TestClock clock;
};

using SampleAssetsTest = AssetCheckTest;

TEST_F(SampleAssetsTest, HaveNoMistake) {
    // The whole log is compared with an empty list, so a start with sound data must not log a
    // single line.
    EXPECT_EQ(StartWith("", ""), std::vector<std::string>());
}

TEST_F(AssetCheckTest, AMistakeInAServersTableIsToldInOneLine) {
    for (const std::string file : {"activities.csv", "activity_rewards.csv", "draws.csv", "gift_codes.csv",
                                   "login_offers.csv", "packages.csv", "recharge_rates.csv", "server_mails.csv"}) {
        // The damager takes the server's own table and yields one variant for each kind of damage.
        // Each variant gets a fresh start, so one mistake can't hide another.
        for (const SDamagedTable& damaged : CTableDamager(TOLVARNE_SERVER_FILES "/" + file).All()) {
            ExpectTold(StartWith(file, damaged.content), damaged);
        }
    }
}

TEST_F(AssetCheckTest, GiftCodesThatOnlyDifferInCapitalsAreTold) {
    const std::string table =
        "ID,code,reward,num,uses,from,until,channelOnly\n"
        "1,May,1,5,9,2020-01-01 00:00:00,2037-01-01 00:00:00,0\n"
        "2,MAY,1,9,9,2020-01-01 00:00:00,2037-01-01 00:00:00,0\n";
    // This is an ASSERT because the next line reads the first complaint. That complaint must name
    // the code as the second row spells it.
    ASSERT_EQ(StartWith("gift_codes.csv", table).size(), 1u);
    EXPECT_NE(g_complaints[0].find("MAY"), std::string::npos);
}

TEST_F(AssetCheckTest, AnIdThatNoTableHasIsToldInOneLine) {
    // Each case changes one cell of a real table and gives the end of the line it expects. Where a
    // cell holds a list or a formula, its other parts are meant to pass: in "1011;64000;0;0" only
    // 64000 may be told, so a 0 there counts as no id.
    const struct {
        const char* file;
        const char* column;
        const char* content;
        const char* told;
    } cases[] = {
        {"npc.csv", "DefaultAttackId", "64000", "64000 is not in skill.csv"},
        {"npc.csv", "colorSkillId", "1011;64000;0;0", "64000 is not in skill.csv"},
        {"meetenemy.csv", "TwoNpcIds", "64000", "64000 is not in npc.csv"},
        {"drop.csv", "OneitemRate", "50,64000,1", "64000 is not in itemtalbe.csv"},
        {"battletable.csv", "dropID", "64000", "64000 is not in drop.csv"},
        {"battletable.csv", "MapID", "64000", "64000 is not in mapinfo.csv"},
        {"sectiontable.csv", "StarGet", "4,11;8,64000;12,13", "64000 is not in starget.csv"},
        {"worldbossreward.csv", "rewardIcon", "1;2;9990000", "9990000 is not in npc.csv or itemtalbe.csv"},
        {"task.csv", "expFinishExe", "AddUserExp(20);AddItem(64000,1)", "64000 is not in itemtalbe.csv"},
        {"skill.csv", "LaunchTarget", "AddEffect(64000,1,0,1)", "64000 is not in effect.csv"},
        {"itemtalbe.csv", "m_Desc", "table_nothing", "there is no text table_nothing"},
        {"newguide.csv", "nextid", "64000", "64000 is not in newguide.csv"},
        {"npc.csv", "sound", "res/sound/gone.ogg", "there is no file res/sound/gone.ogg"},
    };
    for (const auto& [file, column, content, told] : cases) {
        const SDamagedTable damaged =
            CTableDamager(TOLVARNE_ASSETS "/" + std::string(file)).WithCell(column, content, told);
        ExpectTold(StartWith(file, damaged.content), damaged);
    }
    std::string settings = ReadText(TOLVARNE_ASSETS "/game_special.ini");
    // The lines are added behind the game's own settings, so everything else still loads and only
    // these two are told. The value 99o ends in a letter, not in a zero.
    settings += "[user]\nmaxbp = 99o\n[raids]\nitemId = 64000\n";
    EXPECT_EQ(StartWith("game_special.ini", settings),
              (std::vector<std::string>{"game_special.ini, \"maxbp\" in [user]: 99o is neither a number nor a formula",
                                        "game_special.ini, \"itemId\" in [raids]: 64000 is not in itemtalbe.csv"}));

    std::string gifts = ReadText(TOLVARNE_ASSETS "/Lua/seven_days.lua");
    // Only the first 2101 is replaced, and the complaint has to place it on day 1. If the script
    // no longer contained that number, replace would throw and the test would fail.
    gifts.replace(gifts.find("2101"), 4, "64000");
    EXPECT_EQ(StartWith("Lua/seven_days.lua", gifts),
              std::vector<std::string>{"seven_days.lua, day 1: 64000 is not in npc.csv or itemtalbe.csv"});
    // The key is misspelt on purpose: here the name of the key is wrong, not its value.
    EXPECT_EQ(StartWith("new_role.ini", "[role]\nlevl = 5\n"),
              std::vector<std::string>{"new_role.ini: [role] levl: there is no such key"});
}

}  // namespace
}  // namespace localserver
