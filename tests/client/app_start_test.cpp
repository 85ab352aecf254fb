/*
 * Starts and exits the client with good, damaged and changed files, and checks what exists
 * afterwards. StartApp and ExitApp enclose a run, while WriteFile, SetIni and RestoreFile change
 * what the next start reads, so they have to come before it. The last three tests load settings
 * alone, without starting the client.
 */
#include <malloc.h>

#include "client/core/connections.h"
#include "client/core/stage.h"
#include "common/data/language.h"
#include "common/world/world.h"
#include "engine/tree/scene.h"
#include "qo_lib/pack.h"
#include "tests/client/client_test.h"
#include "tests/client/loopback_peer.h"
#include "tests/qo_lib/log_capture.h"

namespace {

class AppStartTest : public ClientTest {
protected:
    // The global accessors must still be callable when there is no client: the objects are null
    // and both clocks show 0.
    static void ExpectNothingRuns() {
        EXPECT_EQ(App(), nullptr);
        EXPECT_EQ(World(), nullptr);
        EXPECT_EQ(NetDevice(), nullptr);
        EXPECT_EQ(GameScript(), nullptr);
        EXPECT_EQ(GetServerTime(), 0u);
        EXPECT_EQ(GetLocalMSecond(), 0u);
    }
};

TEST_F(AppStartTest, StartsOnceInTheStartStageAndExits) {
    // Nothing has been started yet, and an exit must bear that.
    ExitApp();
    ASSERT_TRUE(StartApp());
    const CGameWorld* world = World();
    EXPECT_STREQ(App()->GetCurStage()->GetName(), "gs_start");
    EXPECT_EQ(java.TakeCalls(), (platform::JavaRecorder::Calls{{"StartBaiDu"}, {"requestBaiDuLocation"}}));

    // A second InitApp is refused, while DoInit on a client that is already up reports success.
    // Neither may build a new world, which the pointer comparison shows.
    EXPECT_FALSE(InitApp());
    EXPECT_TRUE(App()->DoInit());
    EXPECT_EQ(World(), world);

    ExitApp();
    ExpectNothingRuns();
    Pass(100);  // the scene is still there
}

TEST_F(AppStartTest, StartsWithoutAComplaint) {
    LogCapture log;
    // The result is kept and checked last, so that ExitApp runs and the complaints are compared
    // even after a failed start. The log then covers the exit too.
    const bool started = StartApp();
    ExitApp();
    EXPECT_EQ(log.Complaints(), "");
    EXPECT_TRUE(started);
}

TEST_F(AppStartTest, OnlyAnotherKnownStageIsEntered) {
    ASSERT_TRUE(StartApp());
    const engine::Scene* scene = engine::RunningScene();
    // The client is already in this stage, so entering it again is refused just like an unknown
    // name.
    EXPECT_FALSE(App()->SetCurStage("gs_start"));
    EXPECT_FALSE(App()->SetCurStage("gs_nowhere"));
    EXPECT_FALSE(App()->Stages().CreateStage("gs_nowhere", App()->Config().game));
    // A refused change must not have replaced the running scene on its way.
    EXPECT_EQ(engine::RunningScene(), scene);

    EXPECT_TRUE(App()->SetCurStage("gs_game"));
    EXPECT_EQ(App()->GetCurStage(), App()->FindStage("gs_game"));
}

TEST_F(AppStartTest, RestartsLeaveNoMemoryAndNoSocketBehind) {
    // A failed ASSERT here leaves this function, not the test, so the loops below go on.
    const auto restart = [this] {
        ASSERT_TRUE(StartApp());
        LoopbackPeer peer;
        App()->SetCurStage("gs_game");
        SetUser(World()->CreateUser());
        App()->Link().address = peer.Address();
        App()->ConnectServer();
        ASSERT_TRUE(Await([] { return App()->IsServerConnected(); }));
        ExitApp();
        EXPECT_EQ(GetUser(), nullptr);
        // The recorded calls are taken out in each run, otherwise they would pile up and look like
        // a leak.
        java.TakeCalls();
    };
    // The iterator opens a descriptor of its own and counts it, but does so in both measurements,
    // so the comparison holds.
    const auto openFiles = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); };
    // Large blocks are mapped one by one and counted apart from the heap, hence the sum.
    const auto bytesInUse = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };

    // What is created once and then kept must exist before the first measurement.
    for (int warmUp = 0; warmUp < 2; ++warmUp) restart();
    const auto files = openFiles();
    const size_t bytes = bytesInUse();
    // Ten runs make a small leak visible: 7000 bytes a restart add up to 70,000 and exceed the
    // 65,536 allowed below.
    for (int run = 0; run < 10; ++run) restart();
    EXPECT_EQ(openFiles(), files);
    EXPECT_LT(bytesInUse(), bytes + 64 * 1024);  // the allocator keeps a little; the sanitizer counts to the byte
}

TEST_F(AppStartTest, ADamagedFileIsNamedAndTheStartCanBeTriedAgain) {
    const struct {
        const char* file;
        const char* content;
        const char* logged;
    } cases[] = {
        {"client_engine.ini", "", "init base engine error"},
        {"client_engine.ini", "[log]\nprint = true", "client_engine.ini has no section [net]"},
        {"client_game.ini", "", "load client_game.ini FAILED"},
        {"game_special.ini", "", "Can not find the game special file."},
        {"game_config.lua", "not lua", ":game_config.lua"},
        {"Lua/GameCommon.lua", "not lua", "Load Script 'Lua/GameCommon.lua' Error"},
        {"client_game.ini", "[lualist]\nLua/missing.lua", "Load Script Lua/missing.lua Error"},
        {"mapinfo.csv", "no,title", "open mapinfo.csv error"},
        {"message_ui.csv", "", "Add language table 'message_ui.csv' FAILED"},
        {"openfunc.csv", "", "open openfunc.csv error"},
    };
    for (const auto& [file, content, logged] : cases) {
        SCOPED_TRACE(logged);
        WriteFile(file, content);
        // The test library allows one capture at a time; reading the text below ends this one
        // before the next case begins.
        testing::internal::CaptureStdout();
        EXPECT_FALSE(StartApp());
        EXPECT_NE(testing::internal::GetCapturedStdout().find(logged), std::string::npos);
        ExpectNothingRuns();
        // Each file is put back, so that the next case fails for its own reason and the last start
        // finds everything whole.
        RestoreFile(file);
    }
    EXPECT_TRUE(StartApp());
}

TEST_F(AppStartTest, AClientThatFailedToStartSaysSoAgainAndDoesNotRun) {
    ASSERT_TRUE(StartApp());
    // Set by hand, so that the end of the test can show that a successful DoInit clears it.
    App()->Link().hold = true;
    // Unlike ExitApp, this leaves the App object in place, so DoInit can be called on it again.
    App()->DoExit();
    WriteFile("talent.csv", "");
    EXPECT_FALSE(App()->DoInit());
    // The second attempt must fail like the first and not take the half-built client for a
    // finished one.
    EXPECT_FALSE(App()->DoInit());
    EXPECT_FALSE(App()->IsInit());
    // Frames go on while the client isn't initialised, and they must bear it.
    Pass(100);

    RestoreFile("talent.csv");
    EXPECT_TRUE(App()->DoInit());
    EXPECT_FALSE(App()->Link().hold);
}

TEST_F(AppStartTest, FilesAreAlsoFoundInThePack) {
    const std::string script = folder.Write("packed.lua", "packed = 7");
    ASSERT_TRUE(qo_lib::CQoPackManager::MakePack(folder.Path("clt.dat").c_str(), {script}));
    WriteFile("clt.dat", folder.Read("clt.dat"));
    // With the loose file gone, the start can succeed only if the script comes out of the pack.
    std::filesystem::remove(script);
    SetIni("client_game.ini", "lualist", script, "");
    EXPECT_TRUE(StartApp());
}

TEST_F(AppStartTest, TheChosenFontDecidesTheLanguage) {
    saveFontID(2);
    ASSERT_TRUE(StartApp());
    EXPECT_STREQ(LanStringFind("MSG_UI_EXIT"), "退出");
    EXPECT_EQ(GetFontPath(), GetFontInfo(2)->path + "/");
    ExitApp();

    // The table has a header but no fonts, so sureFont finds none, and the path and the texts fall
    // back to their defaults.
    WriteFile("fontinfo.csv", "no,title");
    ASSERT_TRUE(StartApp());
    EXPECT_FALSE(sureFont());
    EXPECT_EQ(GetFontPath(), "res/plist/font/simplified/");
    EXPECT_STREQ(LanStringFind("MSG_UI_EXIT_NO"), "Stay");
}

TEST_F(AppStartTest, DisplaySettingsFallBack) {
    SClientConfig config;
    // A scale of 0 is unusable and becomes 1, as does the missing pvp scale. hpPos needs two
    // numbers with a bar between them, so 7 alone gives the origin.
    WriteFile("client_game.ini", "[display]\nscale = 0\nboss = 1.5\nhpPos = 7");
    ASSERT_TRUE(config.Load(""));
    EXPECT_EQ(config.display.scale, 1);
    EXPECT_EQ(config.display.bossScale, 1.5);
    EXPECT_EQ(config.display.pvpScale, 1);
    EXPECT_EQ(config.display.hpPos, engine::Vec2());

    SetIni("client_game.ini", "display", "hpPos", "7|-3");
    ASSERT_TRUE(config.Load(""));
    EXPECT_EQ(config.display.hpPos, (engine::Vec2{7, -3}));
}

TEST_F(AppStartTest, TheVersionAnswerNamesTheListServerOfTheChannel) {
    // The entry for 237 wins over the default, and the default over the app's own file. An empty
    // host or a port of 0 is passed over: 237=0 with default=2 gives 2. Without a [baidu] section
    // in such an answer the table is 93408, not the 5 from the file.
    const struct {
        const char* answer;
        const char* host;
        int port;
        const char* table;
    } cases[] = {
        {"", "own", 1, "5"},
        {"+[ServerIp]\n999=other\ndefault=\n[port]\n999=9", "own", 1, "93408"},
        {"+[ServerIp]\ndefault=any\n[port]\n237=0\ndefault=2", "any", 2, "93408"},
        {"+[ServerIp]\n237=ours\ndefault=any\n[port]\n237=40000\ndefault=2\n[baidu]\nsqlid=6", "ours", 40000, "6"},
    };
    UseSdk(true);
    WriteFile("client_user.ini", "[network]\nServerIp = own\nport = 1\n[baidu]\nsqlid = 5\n");
    for (const auto& [answer, host, port, table] : cases) {
        SCOPED_TRACE(answer);
        // Load reads this global, so it has to be set first. The fresh config keeps one case's
        // values out of the next.
        g_strIni = answer;
        SClientConfig config;
        ASSERT_TRUE(config.Load(""));
        EXPECT_EQ(config.listServer.host, host);
        EXPECT_EQ(config.listServer.port, port);
        EXPECT_EQ(config.locationTableId, table);
    }
}

TEST_F(AppStartTest, WhereverAnUpdatesSettingsAreCutTheAppsOwnFillThemUp) {
    const auto read = [] {
        qo_lib::QoIni user;
        EXPECT_TRUE(LoadCfgUser(user));
        return user["updata"]["Curl"].value + " " + user["network"]["ServerIp"].value + " " +
               user["network"]["port"].value + " " + user["tip"]["msgtimeout"].value;
    };
    const std::string own = read();
    const std::string whole = *engine::ReadFile("client_user.ini");
    // A cut can fall inside a number, where the remaining digits would still parse, so every
    // length is tried.
    for (size_t length = 0; length < whole.size(); ++length) {
        WriteFile("client_user.ini", whole.substr(0, length));
        ASSERT_EQ(read(), own) << length;
    }
    WriteFile("client_user.ini", whole + "[network]\nport = 4242");  // a whole file needs no last line break
    // The port stands between two others in the joined text, so the blanks on both sides show that
    // the whole value is 4242.
    EXPECT_NE(read().find(" 4242 "), std::string::npos);
}

}  // namespace
