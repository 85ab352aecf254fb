#pragma once

#include "client/boot/launcher.h"
#include "tests/client/online_test.h"

// The whole game as a host starts it, with the local servers beside it: shell, logo, launcher, client.
//
//     ASSERT_TRUE(Launch());     // the title screen is up
//     ASSERT_TRUE(EnterGame());  // or taps, as a player
//     PluginsMgr()->Logout();
//     ASSERT_TRUE(AwaitRestart());
//
// UseSdk, UseScreen, UseChinese and the servers' faults come before the launch. The update folder belongs to this
// app version, so the launcher leaves alone what WriteFile and SetIni put there.
class LaunchTest : public OnlineTest {
protected:
    void SetUp() override {
        OnlineTest::SetUp();
        // The servers' address is written to the app's own file, which survives when the update folder is deleted.
        std::filesystem::create_directories(folder.Path("App"));
        std::filesystem::rename(folder.Path("Resource/client_user.ini"), folder.Path("App/client_user.ini"));
        engine::SetSearchPaths({folder.Path("App"), TOLVARNE_ASSETS});
        engine::PutSearchPathFirst(folder.Path("Resource"));
    }

    // The steps of a launch. The clock moves for the logo only.
    bool StartShell() {
        ReleaseServices();
        return host.GetEngine().Launch(engine::MakeRegisteredApp());
    }
    bool PassLogo() {
        Pass(2100);
        return Launcher() != nullptr;
    }
    bool AwaitClient() {
        return Await([] { return App() != nullptr; }) && Settle();
    }
    bool Launch() { return StartShell() && PassLogo() && AwaitClient(); }

    // Through the launcher to the next client. A channel's login is checked every three seconds at most.
    bool AwaitRestart() {
        if (!Await([] { return Launcher() != nullptr; })) return false;
        clock.Pass(3000);
        return AwaitClient();
    }

    static HelloWorld* Launcher() { return engine::RunningScene()->Child<HelloWorld>(HelloWorld::kTag); }

    // A page of the update server: "proversion", "notice", "packages/1.0.1.zip".
    void Publish(const std::string& name, const std::string& content) const {
        std::filesystem::create_directories(serverFolder.Path("update/packages"));
        serverFolder.Write("update/" + name, content);
    }
};
