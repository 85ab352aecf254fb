/*
 * Drives the launcher from the logo to the title screen against servers in this same process, and
 * checks what the player is shown when a step goes wrong. A typical test puts faults, published
 * pages or changed files in place, starts the shell or shows a launcher scene, and then waits
 * frame by frame for a tip box, a recorded Java call or the client itself. Whatever the launcher
 * is to meet has to be there before it gets to that step. Expected tips are read from
 * client_user.ini, not written out here. The last test counts threads, descriptors and memory over
 * ten restarts.
 */
#include <malloc.h>

#include "client/core/font_change.h"
#include "client/update/updater.h"
#include "common/data/script_config.h"
#include "common/world/events.h"
#include "localserver/zip_writer.h"
#include "tests/client/boot/launch_test.h"

#ifdef TOLVARNE_SANITIZE
// Declared by hand, so that no header of the sanitizer is needed.
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#endif

namespace {

using engine::Key;
using platform::Channel;
using Calls = platform::JavaRecorder::Calls;

// A channel without its own login, which records what it is asked.
struct OtherChannel : CPluginsMgr {
    OtherChannel(std::string channel, std::string subChannel) : id(std::move(channel)), subId(std::move(subChannel)) {}

    std::string GetChannelId() const override { return id; }
    std::string GetSubChannelId() const override { return subId; }
    void LocalNotification(uint32_t, const std::string&, const std::string&, uint32_t, NoticeTimeType, bool) override {
        ++reminders;
    }
    void CancelAllLocalNotification() override { reminders = 0; }
    void OnAppEnterBackground() override { away = true; }
    void OnAppEnterForeground() override { away = false; }

    const std::string id;
    const std::string subId;
    // Reminders set since the last cancel. The tests ask whether there are any, not which.
    int reminders = 0;
    bool away = false;
};

class LauncherTest : public LaunchTest {
protected:
    // As the launcher of a restart, but of another channel.
    OtherChannel& LaunchAs(const std::string& channel, const std::string& subChannel = {}) {
        // The shell is started once. A later call finds a running scene and puts a new launcher
        // into the same engine, so one test can go through several channels.
        if (!engine::RunningScene()) StartShell();
        // The channel is replaced before the scene is created, or the new launcher would meet the
        // previous one.
        SetPluginsMgr(std::make_unique<OtherChannel>(channel, subChannel));
        engine::ShowScene(HelloWorld::createScene());
        // The cast holds because an OtherChannel has just been installed. The reference is good
        // until the channel is replaced again.
        return static_cast<OtherChannel&>(*PluginsMgr());
    }
    bool ReachLauncher() { return StartShell() && PassLogo(); }

    // An empty text fails the test at once. Otherwise a missing key would be equal to what Told
    // returns when there is no box.
    static std::string Tip(const char* key) {
        qo_lib::QoIni config;
        config.LoadFile("client_user.ini");
        EXPECT_NE(config["tip"][key].value, "") << key;
        return config["tip"][key].value;
    }
    static CGameTipBox* Box() { return Launcher() ? Launcher()->Child<CGameTipBox>(kAboveAllWindows) : nullptr; }
    static std::string Told() { return Box() ? Box()->GetText() : ""; }
    // With secondsAFrame the clock runs ahead in each turn, so that a timeout of many seconds is
    // over after a few frames.
    bool AwaitBox(int secondsAFrame = 0) {
        return Await([&] {
            clock.Pass(secondsAFrame * 1000);
            return Box() != nullptr;
        });
    }
    // Returns the last call of the first batch that arrives and drops the others. If none comes,
    // the result is empty and the caller's comparison fails.
    std::vector<std::string> AwaitJavaCall() {
        Calls calls;
        Await([&] { return !(calls = java.TakeCalls()).empty(); });
        return calls.empty() ? std::vector<std::string>() : calls.back();
    }
    // The answer is given first and acted upon during the 50 ms that follow, so HasQuit has to be
    // read after them.
    bool QuitsAfter(bool positive) {
        java.AnswerDialog(positive);
        Pass(50);
        return host.GetEngine().HasQuit();
    }
    // No comes before yes, because yes ends the game. The first turn thus shows that declining
    // keeps it running, and the second that the back key asks again.
    void ExpectBackToLeave() {
        for (const bool yes : {false, true}) {
            host.Strike(Key::kBack);
            EXPECT_EQ(java.TakeCalls(), Calls({{"ShowSysDialog", Tip("MSG_UI_EXIT"), Tip("MSG_UI_EXIT_APP"),
                                                Tip("MSG_UI_EXIT_NO"), Tip("MSG_UI_EXIT_YES")}}));
            EXPECT_EQ(QuitsAfter(yes), yes);
        }
    }
};

// The expected offset is half of what the design size has beyond 960 by 640: (1024 - 960) / 2 = 32
// and (768 - 640) / 2 = 64, or (1136 - 960) / 2 = 88. The last two screens are nearly 4:3 and
// nearly 16:9, at 1.35 and 1.75, and still get the plain size.
TEST_F(LauncherTest, TheShapeOfTheScreenChoosesTheDesignSize) {
    const struct {
        engine::Size pixels, design;
        engine::Vec2 offset;
    } cases[] = {
        {{2048, 1536}, {1024, 768}, {32, 64}}, {{1920, 1080}, {1136, 640}, {88, 0}}, {{480, 320}, {960, 640}, {}},
        {{1000, 740}, {960, 640}, {}},         {{2000, 1145}, {960, 640}, {}},
    };
    for (const auto& [pixels, design, offset] : cases) {
        UseScreen(pixels);
        EXPECT_EQ(engine::ScreenSize(), design) << pixels.height;
        EXPECT_EQ(g_buchang, offset);
        EXPECT_FLOAT_EQ(g_scale, design.height / 768);
    }
}

// The screen turns once during the logo and changes its shape once more on the launcher. The scene
// that is up, and then the client's, must have the design size of the latest shape.
TEST_F(LauncherTest, AScreenThatTurnsIsLaidOutAgain) {
    host.GetEngine().Resize({1080, 1920});
    ASSERT_TRUE(StartShell());
    Pass(500);
    host.GetEngine().Resize({1920, 1080});
    Pass(50);
    EXPECT_EQ(engine::RunningScene()->Children()[0]->GetSize(), (engine::Size{1136, 640}));
    ASSERT_TRUE(PassLogo());
    host.GetEngine().Resize({2048, 1536});
    ASSERT_TRUE(AwaitClient());
    EXPECT_EQ(engine::RunningScene()->GetSize(), (engine::Size{1024, 768}));
}

TEST_F(LauncherTest, TheWayLeadsFromTheLogoOverVersionAndNoticeToTheTitle) {
    UseScreen({1136, 640});
    Publish("news", "#Harvest fair#Come and see");
    // The version page names the notice's page and the list server's port, so both have to be
    // taken from it.
    Publish("proversion", FormatText("[versionName]\ndefault = %s\n[notice]\ndefault = news\n[port]\ndefault = %d\n",
                                     CGsCfg::defaultversion, ports.list));
    // The list server does not listen on port 1. The areas can arrive only if the launcher goes
    // over to the port from the version page.
    SetListServerPort(1);
    ASSERT_TRUE(StartShell());
    // The logo is still up after 2025 ms and gone at 2075, so the 2100 of PassLogo are enough.
    Pass(2025);
    KeepPicture("logo");
    EXPECT_EQ(Launcher(), nullptr);
    Pass(50);
    ASSERT_NE(Launcher(), nullptr);
    KeepPicture("launcher");
    EXPECT_TRUE(Shows(Tip("version") + CGsCfg::defaultversion));

    ASSERT_TRUE(AwaitClient());
    EXPECT_TRUE(StartStage().IsCurrent());
    EXPECT_NE(ServerAreas().Find(1), nullptr);
    EXPECT_TRUE(Shows("Harvest fair"));
}

TEST_F(LauncherTest, TheLogoWaitsForTheChannelAndCanBeLeft) {
    UseSdk(true);
    platform::HoldChannelAnswers(true);
    // The channel's logo names a picture that does not exist, and must leave no empty page behind.
    SetIni("client_user.ini", "logo", "237", "missing.png");
    ASSERT_TRUE(StartShell());
    // Longer than a whole logo. As there is still no launcher 2000 ms after the answers are let
    // through, the logo's time can't have run during the wait.
    Pass(5000);
    platform::HoldChannelAnswers(false);
    Pass(2000);
    ASSERT_EQ(Launcher(), nullptr);
    EXPECT_EQ(engine::RunningScene()->Children()[0]->ChildCount(), 1u);  // the game's own
    ExpectBackToLeave();
}

// The channel's login begins during the logo. The launcher has to go on with it and not ask for a
// second one, hence the count of 1.
TEST_F(LauncherTest, AChannelThatLogsInByItselfDoesNotHoldTheLogo) {
    UseSdk(true);
    ASSERT_TRUE(StartShell());
    Pass(500);
    PluginsMgr()->Login();
    EXPECT_TRUE(PassLogo() && AwaitClient());
    EXPECT_EQ(Channel().loginsAsked, 1);
}

TEST_F(LauncherTest, AChannelMaySkipTheLogoAndLogsItsPlayerIn) {
    UseSdk(true);
    // Two logins fail and the third succeeds, which makes the three that are counted below.
    Channel().loginsToFail = 2;
    SetIni("client_user.ini", "skiplogo", "237", "true");
    ASSERT_TRUE(StartShell());
    // One frame is enough, since no logo is shown.
    Frame();
    ASSERT_NE(Launcher(), nullptr);
    ASSERT_TRUE(AwaitClient());
    EXPECT_EQ(Channel().loginsAsked, 3);
    EXPECT_EQ(PluginsMgr()->GetLoginState(), kLoginConfirmed);

    PluginsMgr()->Logout();
    ASSERT_TRUE(AwaitRestart());
    ASSERT_TRUE(ChooseServer());
    const SAreaInfo& server = ServerAreas().chosen;
    // DoConnectFast is given no password, so the channel's login after the restart must be enough
    // to get in.
    EXPECT_TRUE(StartStage().DoConnectFast(server.host, server.port, server.serverId) && AwaitGame());
}

// Three failures in a row bring up the box, whatever their kind. A silent server is left silent
// for 99 requests, and the clock moves a second in each turn to let them time out.
TEST_F(LauncherTest, ThreeFailedVersionChecksAreToldAndMayBeRepeated) {
    ASSERT_TRUE(ReachLauncher());
    for (const Fault::Kind kind : {Fault::kRefuse, Fault::kCutFrame, Fault::kDrop, Fault::kSilence}) {
        // What is left of the previous kind goes first, or it would mix with the next one.
        servers.ClearFaults();
        servers.AddFault({Step::kVersion, kind, 404, kind == Fault::kSilence ? 99 : 3});
        ASSERT_TRUE(AwaitBox(kind == Fault::kSilence ? 1 : 0)) << kind;
        EXPECT_EQ(Told(), Tip("msgtimeout"));
        KeepPicture("launcher-timeout");
        ASSERT_TRUE(TapText("ok"));
    }
    EXPECT_EQ(java.TakeCalls(), Calls());  // an error page is no answer that lacks a version

    servers.ClearFaults();
    // Two failures are one short of the box, and a notice that can't be had does not stop the
    // launch.
    servers.AddFault({Step::kVersion, Fault::kRefuse, 500, 2});
    servers.AddFault({Step::kNotice, Fault::kRefuse});
    EXPECT_TRUE(AwaitClient());
}

// The checks meet a redirect, an empty answer and a page without any version. They count as failed
// connections: the player gets the timeout tip and no offer of a download.
TEST_F(LauncherTest, NeitherAPublicNetworksGateNorAnEmptyAnswerOffersANewApp) {
    servers.AddFault({Step::kVersion, Fault::kRefuse, 302});
    servers.AddFault({Step::kVersion, Fault::kCutCommand, 0});
    Publish("proversion", "\n<html>Welcome to our network</html>");
    ASSERT_TRUE(ReachLauncher() && AwaitBox());
    EXPECT_EQ(Told(), Tip("msgtimeout"));
    EXPECT_EQ(java.TakeCalls(), Calls());
}

TEST_F(LauncherTest, BackLeavesWhileTheServerIsSilent) {
    servers.AddFault({Step::kVersion, Fault::kSilence});
    ASSERT_TRUE(ReachLauncher());
    Pass(1000);
    ExpectBackToLeave();
}

// Here the tip box is already up when the back key is struck, and must not swallow it.
TEST_F(LauncherTest, BackLeavesWhileTheServerIsGone) {
    servers.Stop();
    ASSERT_TRUE(ReachLauncher() && AwaitBox());
    ExpectBackToLeave();
}

// The channel's own section, looked up by the subchannel, goes before its entry in [url]: "000550"
// with "sub" gets sub.apk, and with "other" it falls back to all.apk. An entry in [openweb] opens
// the browser instead of a download. Channel 9 has no entry, and gets an error and not the default
// address.
TEST_F(LauncherTest, AnOutdatedAppIsOfferedItsChannelsDownload) {
    Publish("proversion",
            "[versionName]\ndefault = 9\n[url]\n7 = http://a/7.apk\n8 = http://a/8\n000550 = http://a/all.apk\n"
            "default = http://a/no.apk\n[openweb]\n8 = true\n[000550]\nsub = http://a/sub.apk\n");
    const struct {
        const char *channel, *subChannel;
        std::vector<std::string> call;
    } cases[] = {
        {"7", "sub", {"DoVerDownload", "http://a/7.apk"}},
        {"8", "", {"DoOpenUrl", "http://a/8"}},
        {"000550", "sub", {"DoVerDownload", "http://a/sub.apk"}},
        {"000550", "other", {"DoVerDownload", "http://a/all.apk"}},
        {"9", "", {"ShowSysDialog", Tip("downloadgame"), Tip("downloaderror"), Tip("cancel"), Tip("resolve")}},
    };
    const std::vector<std::string> offer = {"ShowSysDialog", Tip("downloadgame"), Tip("downloadmsg"),
                                            Tip("downloadcancel"), Tip("downloadok")};
    for (const auto& [channel, subChannel, call] : cases) {
        LaunchAs(channel, subChannel);
        ASSERT_EQ(AwaitJavaCall(), offer);
        // Accepting the offer starts the download and leaves the game running.
        EXPECT_FALSE(QuitsAfter(true));
        EXPECT_EQ(java.TakeCalls(), Calls{call});
    }
    // The error dialog of channel 9 is still open, and its answer ends the game.
    EXPECT_TRUE(QuitsAfter(true));
    EXPECT_EQ(App(), nullptr);
}

TEST_F(LauncherTest, AnAnswerWithoutAVersionOffersANewAppAndDecliningLeaves) {
    // The page has this app's version for channel 7 alone and no default, so channel 8 finds none.
    Publish("proversion", "[versionName]\n7 = " + CGsCfg::defaultversion);
    LaunchAs("8");
    ASSERT_EQ(AwaitJavaCall().size(), 5u);
    EXPECT_TRUE(QuitsAfter(false));
}

// The base version 0.9 is not this app's, so the update folder goes as a whole. An empty prefix
// shows that its font table was gone before the client read it.
TEST_F(LauncherTest, TheUpdatesOfAnotherAppVersionGoBeforeTheClientReadsThem) {
    WriteFile(kBaseVersionFile, "0.9");
    WriteFile(kSubVersionFile, "0.9.7");
    WriteFile("fontinfo.csv", "ID,path,prefix\n1,gone,gone_\n");
    ASSERT_TRUE(Launch());
    EXPECT_EQ(GetLocalSubVersion(), "");
    EXPECT_EQ(GetMessagePrefix(), "");

    // The folder now belongs to this app version, so the same file outlasts a restart.
    WriteFile(kSubVersionFile, "1.0.4");
    PluginsMgr()->Logout();
    ASSERT_TRUE(AwaitRestart());
    EXPECT_EQ(GetLocalSubVersion(), "1.0.4");
}

TEST_F(LauncherTest, AnUpdatesCutSettingsLeaveTheWayToItsMendOpen) {
    // The cut copy lies in the update folder, which is searched before the app's own, so the
    // client meets the cut one first.
    WriteFile("client_user.ini", engine::ReadFile("client_user.ini")->substr(0, 60));
    // Version 1 counts as installed. The note can read "mended" only if the updater still finds
    // its server and fetches version 2.
    ASSERT_TRUE(SetLocalSubVersion("1") && servers.OfferPackage("1", localserver::MakeZip({{"note.txt", "cut"}})));
    ASSERT_TRUE(servers.OfferPackage("2", localserver::MakeZip({{"note.txt", "mended"}})));
    ASSERT_TRUE(Launch());
    engine::RunningScene()->Add(engine::create<CGameUpdataRes>());
    EXPECT_TRUE(Await([] { return engine::ReadFile("note.txt") == "mended"; }));
}

// The time limit lies between 89 and 91 seconds, counted from a connection that has been made and
// awaits its seed.
TEST_F(LauncherTest, AListServerThatDoesNotAnswerIsToldOfAndAskedAgain) {
    servers.AddFault({Step::kAreaList, Fault::kSilence, 0, 99});
    ASSERT_TRUE(ReachLauncher());
    ASSERT_TRUE(Await([] { return NetDevice() && NetDevice()->AwaitsSeed(); }));
    Wait(89);
    EXPECT_EQ(Told(), "");
    Wait(2);
    EXPECT_EQ(Told(), Tip("msgtimeout"));
    servers.ClearFaults();
    EXPECT_TRUE(TapText("ok") && AwaitClient());
}

// The table has its header and no rows. The player must read of damage, because trying the
// connection again would not help.
TEST_F(LauncherTest, ADamagedTableIsNotTakenForALostConnection) {
    WriteFile("mapinfo.csv", "no,title\n");
    ASSERT_TRUE(ReachLauncher() && AwaitBox());
    EXPECT_EQ(Told(), Tip("damaged"));
    RestoreFile("mapinfo.csv");
    EXPECT_TRUE(TapText("ok") && AwaitClient());
}

TEST_F(LauncherTest, AChannelsLoginThatIsNotConfirmedIsToldOf) {
    UseSdk(true);
    servers.AddFault({Step::kSdkCheck, Fault::kRefuse, 1});
    ASSERT_TRUE(ReachLauncher() && AwaitBox());
    EXPECT_EQ(Told(), Tip("loginrefused"));
    // A refused login is not repeated behind the box. The player's tap on ok is what starts the
    // next one.
    Pass(1000);
    EXPECT_EQ(Channel().loginsAsked, 1);

    // Without the list server the login can be neither confirmed nor refused, so the checks go on
    // until they are given up.
    servers.SetReachable(Server::kList, false);
    ASSERT_TRUE(TapText("ok"));
    ASSERT_TRUE(Await([this] {
        // The clock moves just when a check is due, so that the wait for an answer isn't cut short
        // by a jump.
        if (PluginsMgr()->GetLoginState() == kLoginCheckDue) clock.Pass(3000);
        return PluginsMgr()->GetLoginState() == kLoginGivenUp;
    }));
    Pass(1000);
    EXPECT_EQ(Told(), Tip("msgtimeout"));

    servers.SetReachable(Server::kList, true);
    ASSERT_TRUE(TapText("ok"));
    EXPECT_TRUE(AwaitRestart());
}

TEST_F(LauncherTest, ARestartOfTheLauncherItselfEndsItsConnectionAndItsLibrary) {
    servers.AddFault({Step::kAreaList, Fault::kSilence, 0, 99});
    ASSERT_TRUE(ReachLauncher());
    ASSERT_TRUE(Await([] { return NetDevice() && NetDevice()->AwaitsSeed(); }));
    PluginsMgr()->Logout();
    // The restart happens while the fault is still active, so the old connection is closed in the
    // middle of its greeting.
    Frame();
    servers.ClearFaults();
    ASSERT_TRUE(AwaitRestart());
    ExitApp();
    // A device that the first launcher had left behind would still be there.
    EXPECT_EQ(NetDevice(), nullptr);
}

TEST_F(LauncherTest, AClientThatDoesNotStartIsToldOfAndTriedAgain) {
    WriteFile("game_config.lua", "not a script");
    ASSERT_TRUE(ReachLauncher() && AwaitBox());
    // The script is mended before the tap, so the second start has to read it anew.
    RestoreFile("game_config.lua");
    EXPECT_TRUE(TapText("ok") && AwaitClient());
}

TEST_F(LauncherTest, WithoutItsSettingsTheGameSaysSoAndEnds) {
    ASSERT_TRUE(StartShell());
    // client_user.ini was moved to the app's folder in SetUp, so without that path there are
    // neither settings nor tips. The phone's own message box is what remains to tell the player.
    engine::SetSearchPaths({folder.Path("Resource")});
    EXPECT_FALSE(PassLogo());
    EXPECT_EQ(host.Messages().size(), 1u);
    EXPECT_TRUE(host.GetEngine().HasQuit());
}

TEST_F(LauncherTest, TheGameMayGoToTheBackgroundInAnyFrameAndRemindsOnlyFromThere) {
    const OtherChannel& channel = LaunchAs("7");
    ASSERT_TRUE(Await([&] {
        host.GetEngine().Pause();
        EXPECT_TRUE(channel.away);
        // Reminders are for a player who has reached the client. Pausing on the launcher sets
        // none.
        EXPECT_EQ(channel.reminders > 0, App() != nullptr);
        host.GetEngine().Resume();
        EXPECT_FALSE(channel.away);
        EXPECT_EQ(channel.reminders, 0);
        return App() != nullptr;
    }));
    EXPECT_TRUE(EnterGame());
}

TEST_F(LauncherTest, ASwitchOfTheFontComesBackToTheGameInTheOtherLanguage) {
    UseSdk(true);
    ASSERT_TRUE(Launch() && ChooseServer());
    const SAreaInfo server = ServerAreas().chosen;
    ASSERT_TRUE(StartStage().DoConnectFast(server.host, server.port, server.serverId) && AwaitGame());
    const std::string english = LanStringFind("BUTTON_OK");

    // An unknown font changes nothing: the client stays and no switch is pending.
    Broadcast(EVENT_CHANGE_FONT, uint16_t{77});
    Pass(100);
    ASSERT_TRUE(App() && !GetChangeFont() && !GetNode());

    Broadcast(EVENT_CHANGE_FONT, uint16_t{2});
    Frame();
    ASSERT_TRUE(GetNode() && GetNode()->IsRunning());
    // After the restart the game is reached without a login from the test, so the switch has to
    // bring the player back by itself.
    ASSERT_TRUE(AwaitRestart() && AwaitGame());
    EXPECT_NE(LanStringFind("BUTTON_OK"), english);
    // A flag left over would send the next restart straight into the game too.
    EXPECT_FALSE(GetChangeFont() || GetChangeOver() || GetAutoLogin() || GetNode());
}

// For the folders of /proc/self the entries are the process's threads or open files. The
// descriptor of the listing itself is included in both counts that are compared.
size_t EntriesOf(const char* folder) {
    return std::distance(std::filesystem::directory_iterator(folder), {});
}

#ifdef TOLVARNE_SANITIZE
constexpr size_t kBytesOfNoise = 10'000;
size_t BytesInUse() {
    return __sanitizer_get_current_allocated_bytes();
}
#else
constexpr size_t kBytesOfNoise = 300'000;  // it counts the allocator's own caches too
size_t BytesInUse() {
    // The first number is what the heap has handed out, the second what large blocks have been
    // mapped for.
    return mallinfo2().uordblks + mallinfo2().hblkhd;
}
#endif

TEST_F(LauncherTest, TenRestartsLeaveNoThreadConnectionOrMemoryBehind) {
    // The servers are in this process too, and restart so that only the game is counted.
    const auto restart = [this] {
        if (!EnterGame()) return false;
        PluginsMgr()->Logout();
        return AwaitRestart() && RestartServers() && Settle();
    };
    // Two restarts come before the count, so that what is created once and then kept does not look
    // like a leak.
    ASSERT_TRUE(Launch() && restart() && restart());
    const size_t threads = EntriesOf("/proc/self/task");
    const size_t files = EntriesOf("/proc/self/fd");
    const size_t bytes = BytesInUse();

    for (int round = 0; round < 10; ++round) {
        ASSERT_TRUE(restart()) << round;
        // The recorder would otherwise grow with every round and be counted as the game's memory.
        java.TakeCalls();
    }
    EXPECT_LE(EntriesOf("/proc/self/task"), threads);
    EXPECT_LE(EntriesOf("/proc/self/fd"), files);
    EXPECT_LT(BytesInUse(), bytes + kBytesOfNoise);
}

}  // namespace
