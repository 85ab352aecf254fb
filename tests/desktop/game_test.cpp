/*
 * Runs the whole desktop game without a screen, on a Headless host. One test answers stacked
 * system dialogs by key and by tap, one starts real local servers and follows the game through its
 * login, and one sees the launch refused when the settings cannot be written. All launch through
 * the fixture, which turns arguments and an update port into a game.
 */
#include "desktop/game.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/java_bridge.h"
#include "client/core/plugins.h"
#include "client/ui/framework/shown_texts.h"
#include "desktop/servers.h"
#include "desktop/shared_servers.h"
#include "engine/host/headless.h"
#include "engine/tree/scene.h"
#include "qo_lib/socket.h"
#include "tests/common/test_clock.h"
#include "tests/qo_lib/temporary_folder.h"

using namespace engine;

namespace {

class DesktopGameTest : public testing::Test {
protected:
    bool Launch(const std::vector<std::string>& arguments, uint16_t updatePort) {
        // The options are used unchecked, so the arguments must be ones that ReadOptions accepts.
        return host.GetEngine().Launch(desktop::MakeGame(*desktop::ReadOptions(arguments), updatePort));
    }

    // Members are destroyed in reverse order, so the host with its game goes before the servers,
    // and the folder goes last.
    TemporaryFolder folder;
    desktop::Servers servers;
    desktop::SharedServers place;
    Headless host{TOLVARNE_ASSETS, folder.Path("files"), {1136, 640}};
};

TEST_F(DesktopGameTest, ADialogTakesAllInputAndTheNewestIsAnsweredFirst) {
    ASSERT_TRUE(Launch({}, 1));
    std::string answers;
    for (const std::string name : {"a", "b", "c"}) {
        ShowSysDialog("Title", "Text", "no " + name, "yes " + name,
                      [&answers, name](int answer) { answers += name + std::to_string(answer); });
    }
    host.Frames();
    host.Strike(Key::kBack);
    const Node* button = FindShownText(*NotificationNode(), "yes b");
    ASSERT_TRUE(button);
    host.Tap(button->ToWorld(button->Middle()));
    host.Strike(Key::kEnter);
    host.Frames();
    // Back answers the newest dialog, c, with 1; the tap on "yes b" and then Enter give 2 for b
    // and for a.
    EXPECT_EQ(answers, "c1b2a2");
    EXPECT_EQ(NotificationNode()->ChildCount(), 0u);  // the logo has not heard the Back key
}

TEST_F(DesktopGameTest, TheGameFindsItsServersWhenAnotherProgramHasTheirPort) {
    // Holds the usual update port for as long as the servers are starting, so they have to find
    // another.
    const int stranger = qo_lib::QoBindClient(localserver::kHost, localserver::kUsualPorts.update);
    const bool started = servers.Start(TOLVARNE_ASSETS, folder.Path(), false);
    // Closed before the assertion, which would otherwise leave the port taken when it fails.
    qo_lib::QoCloseSocket(stranger);
    ASSERT_TRUE(started);

    EXPECT_FALSE(desktop::Servers().Start(TOLVARNE_ASSETS, folder.Path(), false));  // nobody else serves the folder
    ASSERT_TRUE(place.Join(TOLVARNE_ASSETS, folder.Path()));

    ASSERT_TRUE(Launch({"--channel", "--language", "zh"}, place.UpdatePort()));
    TestClock clock;
    host.Frames(10);
    clock.Pass(2500);  // the logo
    // The servers answer in real time, unlike the TestClock, so each turn sleeps for 1 ms. The
    // limit of 60000 turns gives them at least a minute.
    for (int frame = 0; frame < 60000 && !::App(); ++frame) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        host.Frames();
    }
    EXPECT_TRUE(::App());
    EXPECT_EQ(PluginsMgr()->GetLoginState(), kLoginConfirmed);
    EXPECT_EQ(GetMessagePrefix(), "zh_");
}

TEST_F(DesktopGameTest, TheGameDoesNotStartWhenItCannotBeToldOfItsServers) {
    // A plain file with the folder's name keeps the game from writing its settings there.
    std::ofstream(folder.Path("files") + "/desktop") << "a file where a folder belongs";
    testing::internal::CaptureStderr();
    EXPECT_FALSE(Launch({}, 1));
    EXPECT_NE(testing::internal::GetCapturedStderr().find("client_user.ini cannot be written"), std::string::npos);
}

}  // namespace
