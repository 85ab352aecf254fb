#include <benchmark/benchmark.h>

#include <deque>
#include <fstream>

#include "bench/allocations.h"
#include "client/boot/app_start.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/screen_fit.h"
#include "client/scene/hub/play_scene.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/world.h"
#include "engine/host/headless.h"
#include "engine/render/canvas.h"
#include "engine/services/files.h"
#include "qo_lib/base.h"
#include "tests/client/loopback_peer.h"
#include "tests/common/test_clock.h"

namespace {

constexpr char kFolder[] = TOLVARNE_ASSETS "/../client_bench_files";
constexpr Message<int32_t> kCountCommand{101};
constexpr float kFrameSeconds = 0.025f;

struct CountingSystem : CGameSystemImp {
    bool Init(const qo_lib::QoIni&) override {
        const Command<CountingSystem> commands[] = {{kCountCommand, &CountingSystem::RC_Count, "s2c_count"}};
        RegisterCmd(this, commands);
        return true;
    }
    void RC_Count(int32_t amount) { count += amount; }

    int count = 0;
};

// The configuration lists a class once, so each place in the world needs a class name of its own.
const std::string& CountingClass(size_t number) {
    static std::deque<std::string> names;
    static std::deque<qo_lib::SRunTimeClass> records;
    const auto make = []() -> std::unique_ptr<qo_lib::QoObject> { return std::make_unique<CountingSystem>(); };
    while (names.size() <= number) {
        names.push_back("Counting" + std::to_string(names.size()));
        records.emplace_back(names.back().c_str(), &CGameSystemImp::ClassRecord(), +make, 0);
    }
    return names[number];
}

// A running client without sound, in whose world every place for a system is taken. The last one is a CountingSystem.
struct Client {
    Client() {
        std::ofstream(engine::WritableFolder() + "client_engine.ini") << "[net]\n";
        const std::string game = engine::ReadFile("client_game.ini").value_or("");
        qo_lib::QoIni config;
        config.LoadFile(("+" + game).c_str());
        std::ofstream filled(engine::WritableFolder() + "client_game.ini");
        filled << game << "\n[game_system]\n";
        for (size_t i = ListedKeys(config, "game_system").size() + 1; i < CGameWorld::kSystemSlots; ++i) {
            filled << CountingClass(i) << " = counting" << i << "\n";
        }
        filled.close();
        engine::PutSearchPathFirst(kFolder);
        g_bOpenPlugins = false;
        started = InitApp();
    }

    engine::Headless host{TOLVARNE_ASSETS, kFolder, {960, 640}};
    CAppServices services;
    bool started = false;
};

// Goal: under 300 ms.
void DoInit(benchmark::State& state) {
    const Client client;
    if (!client.started) return state.SkipWithError("the client does not start");
    for (auto _ : state) {
        state.PauseTiming();
        App()->DoExit();
        state.ResumeTiming();
        App()->DoInit();
    }
}
BENCHMARK(DoInit)->Unit(benchmark::kMillisecond);

// Goal: under 50 µs with 100 creatures, and no memory allocated.
void FrameStep(benchmark::State& state) {
    Client client;
    if (!client.started) return state.SkipWithError("the client does not start");
    App()->SetCurStage("gs_game");
    client.host.Wait(1);  // then no other thread reads the city's pictures any more
    SetUser(World()->CreateUser());
    CMap* map = MapSystem_Shared()->CreateDefaultMap();
    for (int i = 0; map && i < 100; ++i) {
        if (CGameNpc* hero = HeroSystem_Shared()->CreateNpc(101 + i % 12)) hero->EnterMap(map, i * 9.0f);
    }
    if (!map || map->GetCreatures().size() != 100) return state.SkipWithError("the creatures are not on the map");

    constexpr int kSettlingFrames = 400;
    for (int frame = 0; frame < kSettlingFrames; ++frame) App()->OnFrameMove(kFrameSeconds);
    const size_t before = AllocationCount();
    for (auto _ : state) App()->OnFrameMove(kFrameSeconds);
    if (AllocationCount() != before) state.SkipWithError("a frame at rest allocates memory");
}
BENCHMARK(FrameStep)->Unit(benchmark::kMicrosecond);

// Goal: under 2 ms without rasterising, under 60 draw calls, and no memory allocated while nothing happens.
void FrameOfTheHub(benchmark::State& state) {
    constexpr size_t kMostDrawCalls = 59;
    const TestClock clock;  // it stands still, since a countdown's next second is a new text
    Client client;
    if (!client.started) return state.SkipWithError("the client does not start");
    ViewAutoScale();
    App()->Clocks().SetServerTime(TestClock::Seconds());
    App()->kusoEndTime = GetServerTime() + 3600;
    SetUser(World()->CreateUser());
    GetUser()->data.level = 12;  // some buildings are open, and some are grey
    GetUser()->merchant.arrivalTime = GetServerTime();
    App()->SetCurStage("gs_game");
    if (!HubScene()) return state.SkipWithError("there is no hub");

    engine::Engine& engine = client.host.GetEngine();
    client.host.Wait(30);  // every animation has been through its loop
    const size_t before = AllocationCount();
    size_t drawCalls = 0;
    for (auto _ : state) {
        engine.Step(kFrameSeconds);
        drawCalls = std::max(drawCalls, engine.Record().DrawCalls());
    }
    client.host.Wait(10);  // however few frames were measured, every timer has had its turn
    if (AllocationCount() != before) state.SkipWithError("a frame at rest allocates memory");
    if (drawCalls > kMostDrawCalls) state.SkipWithError("too many draw calls");
    state.counters["draw calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(FrameOfTheHub)->Unit(benchmark::kMicrosecond);

// Goal: under 0.2 ms without rasterising, with three strolling heroes and a guide that looks for its next step.
void FrameOfTheHubWithStrollers(benchmark::State& state) {
    const TestClock clock;
    Client client;
    if (!client.started) return state.SkipWithError("the client does not start");
    ViewAutoScale();
    SetUser(World()->CreateUser());
    GetUser()->data.level = 12;
    for (int slot = 0; slot < kLineUpSize; ++slot) {
        GetUser()->GetHeroes()._AddHero(HeroSystem_Shared()->CreateNpc(101 + slot));
        GetUser()->GetBattle().lineUps[UserBattle::kGeneral][slot] = slot;
    }
    App()->SetCurStage("gs_game");
    if (!HubScene()) return state.SkipWithError("there is no hub");
    client.host.Wait(30);
    for (auto _ : state) client.host.GetEngine().Step(kFrameSeconds);
}
BENCHMARK(FrameOfTheHubWithStrollers)->Unit(benchmark::kMicrosecond);

// Goal: under 20 ms from the socket to the handlers. Each command has a frame of its own.
void BurstOfCommands(benchmark::State& state) {
    constexpr int kCommands = 10000;
    const Client client;
    if (!client.started) return state.SkipWithError("the client does not start");
    LoopbackPeer server;
    App()->SetCurStage("gs_game");
    App()->Link().address = server.Address();
    App()->ConnectServer();
    while (App()->Link().HasConnection() && !App()->IsServerConnected()) qo_lib::QoBase::Instance().Tick();

    constexpr int16_t kIndex = CGameWorld::kSystemSlots - 1;
    auto& system = static_cast<CountingSystem&>(*World()->GetGameSystem(kIndex));
    const std::string command = Bytes(kGameSystemMessage, kIndex, kCountCommand, int32_t{1});
    for (auto _ : state) {
        state.PauseTiming();
        system.count = 0;
        for (int i = 1; i <= kCommands; ++i) {
            if (!server.Send(command, i == kCommands)) return state.SkipWithError("the server cannot send");
        }
        state.ResumeTiming();
        while (system.count < kCommands && App()->IsServerConnected()) qo_lib::QoBase::Instance().Tick();
    }
}
BENCHMARK(BurstOfCommands)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
