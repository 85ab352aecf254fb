#pragma once

#include <algorithm>

#include "client/core/base_scene.h"
#include "client/core/chat/chat_client.h"
#include "client/core/connections.h"
#include "client/core/server_areas.h"
#include "client/stages/game/game_stage.h"
#include "client/stages/role/role_stage.h"
#include "client/stages/start/start_stage.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/update/version_files.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/world/game_system.h"
#include "common/world/message.h"
#include "common/world/world.h"
#include "engine/services/settings.h"
#include "engine/tree/reprieve.h"
#include "engine/widgets/button.h"
#include "localserver/local_servers.h"
#include "localserver/reserved_ports.h"
#include "qo_lib/net.h"
#include "tests/client/client_test.h"
#include "tests/common/packet_bytes.h"

// A phone and the local servers, on free ports and with the same clock. They know one account, without a role. Most
// tests begin with ASSERT_TRUE(EnterGame()).
class OnlineTest : public ClientTest {
protected:
    using Fault = localserver::Fault;
    using Server = localserver::Server;
    using Step = localserver::Step;

    static constexpr char kAccount[] = "wanderer";
    static constexpr char kPassword[] = "open sesame";
    static constexpr char kRole[] = "Aldric";

    void SetUp() override {
        ServerAreas() = {};
        ASSERT_TRUE(RestartServers());
        ASSERT_TRUE(servers.AddAccount(kAccount, kPassword));
        SetListServerPort(ports.list);
        SetIni("client_user.ini", "updata", "Curl", FormatText("http://%s:%d", localserver::kHost, ports.update));
        ASSERT_TRUE(CheckAndCreateUpdatePath());  // otherwise the launcher of a restart would delete the test's files
    }
    void TearDown() override {
        ExitApp();
        ServerAreas() = {};
    }
    void BeforeFrame() override {
        servers.Tick();
        AwaitGreetings();
    }

    bool RestartServers() {
        servers.Stop();
        localserver::Settings settings;
        settings.ports = ports;
        settings.assetFolder = TOLVARNE_ASSETS;
        settings.dataFolder = serverFolder.Path();
        settings.milliseconds = &TestClock::Milliseconds;
        settings.seconds = &TestClock::Seconds;
        settings.passwordRounds = 1;
        settings.logListener = complain;
        if (!servers.Start(settings)) return false;
        servers.GuideNewcomers(false);
        return true;
    }

    // The steps into the game. Each is false when it has not got where it should.
    bool ChooseServer(int serverId = 1) {
        if (!App() && !StartApp()) return false;
        StartStage().RequestAreas();
        if (!Await([] { return StartStage().HasNewAreas(); }) || !ServerAreas().Find(serverId)) return false;
        ServerAreas().chosen = *ServerAreas().Find(serverId);
        engine::Settings().SetInteger(kServerRecordKey, serverId);
        return true;
    }
    static bool BeginLogin(const std::string& password = kPassword, const std::string& account = kAccount) {
        const SAreaInfo& server = ServerAreas().chosen;
        return StartStage().DoConnect(server.host, server.port, server.serverId, account, password);
    }
    // Names the role when the server asks for it. A second later the client has accepted its tasks, handled an absent
    // merchant, and sent all other requests that are due: a test finds that done.
    bool AwaitGame() {
        constexpr int kFramesOfFirstSecond = 48;  // with the answers
        const bool isIn = Await([] {
                              if (RoleStage().IsNameWanted()) RoleStage().SenderCreateRole(kRole);
                              return GetUser() != nullptr;
                          }) &&
                          Settle(kFramesOfFirstSecond);
        if (CGameBaseLayer* offer = FindWindow(kFuncLoginShop)) offer->CloseUI();  // it has opened by itself
        return isIn;
    }
    bool EnterGame() { return ChooseServer() && BeginLogin() && AwaitGame(); }
    bool JoinChat() {
        App()->SetChatInfo(localserver::kHost, servers.GetPorts().chat);
        return AwaitOverTime(31, [this] { return App()->Chat()->IsConnected() && Player().inChat; });
    }

    bool DropConnection() {
        return servers.Drop(kRole) && Await([] { return GameStage().IsReconnecting(); });
    }
    bool AwaitReconnect() {
        return AwaitOverTime(80, [] { return !GameStage().IsReconnecting(); }) && Settle();
    }

    // Await while the clock moves by this many seconds at most, slowly enough for each second's messages.
    bool AwaitOverTime(int seconds, const std::function<bool()>& condition) {
        for (int second = 0; second < seconds && Settle() && !condition(); ++second) clock.Pass(1000);
        return Await(condition);
    }
    void Wait(int seconds) {
        for (int second = 0; second < seconds && Settle(); ++second) clock.Pass(1000);
        Settle();
    }
    // Enough frames for everything on its way to arrive and be answered.
    bool Settle(int frames = 24) {
        return Await([&frames] { return --frames < 0; });
    }

    // How many requests of this kind have reached the servers since the last look.
    template <const char* kSystem, class... Fields>
    int TakeSent(const SystemRequest<kSystem, Fields...>& request) {
        const auto system = static_cast<int16_t>(FindSystem<CGameSystemImp>(kSystem)->GetIndex());
        const std::string head = Bytes(kGameSystemMessage, system, request.id);
        Settle();
        const std::vector<std::string> packets = servers.TakeReceived(kRole);
        return static_cast<int>(std::count_if(packets.begin(), packets.end(), [&head](const std::string& packet) {
            return packet.compare(0, head.size(), head) == 0;
        }));
    }

    localserver::PlayerState Player() const { return servers.FindPlayer(kRole).value_or(localserver::PlayerState()); }

    template <class Stage>
    static Stage& StageOf(const char* name) {
        return *ObjectCast<Stage>(App()->FindStage(name));
    }
    static CGameStageStart& StartStage() { return StageOf<CGameStageStart>(kStartStage); }
    static CGameStageCreateChar& RoleStage() { return StageOf<CGameStageCreateChar>(kRoleStage); }
    static CGameStageGame& GameStage() { return StageOf<CGameStageGame>(kGameStage); }

    static bool IsMasked() { return HasLoadingAction(engine::RunningScene()); }
    static std::vector<CGameTipBox*> Boxes() {  // on the HUD and the running scene, the topmost last
        std::vector<CGameTipBox*> boxes;
        for (const engine::Node* parent : std::initializer_list<engine::Node*>{Hud(), engine::RunningScene()}) {
            if (!parent) continue;
            for (const auto& child : parent->Children()) {
                if (auto* box = dynamic_cast<CGameTipBox*>(child.Get())) boxes.push_back(box);
            }
        }
        return boxes;
    }
    static std::string BoxText() { return Boxes().empty() ? "" : Boxes().back()->GetText(); }
    // With a finger, so it returns false when anything is in the way.
    bool TapBox() {
        Frame();
        if (Boxes().empty()) return false;
        const engine::Ref<CGameTipBox> box(Boxes().back());
        const engine::Node* button = FindButton(*box);
        host.Tap(button->ToWorld(button->Middle()));
        return !box->IsRunning();
    }

    TemporaryFolder serverFolder;
    const localserver::ReservedPorts ports;
    localserver::LocalServers servers;
    void (*complain)(const char* message) = nullptr;  // hears the errors and warnings of servers that start from now on

private:
    // A server accepts on a thread of its own, which may be slow. The client's time stands still until it has: its
    // timers and fights go by frames, and a test must meet them in the same state on every machine.
    void AwaitGreetings() {
        constexpr int kMostTries = 100'000;
        for (int tries = 0; NetDevice() && NetDevice()->AwaitsSeed() && tries < kMostTries; ++tries) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            servers.Tick();
            const engine::Reprieve reprieve;
            NetDevice()->Tick();
        }
    }

    static const engine::Node* FindButton(const engine::Node& node) {
        if (dynamic_cast<const engine::Button*>(&node)) return &node;
        for (const auto& child : node.Children()) {
            if (const engine::Node* button = FindButton(*child)) return button;
        }
        return nullptr;
    }
};
