#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/client/phone.h"
#include "client/systems/camp_war_client.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "engine/pictures/textures.h"
#include "engine/render/canvas.h"
#include "engine/scrolling/scroll_view.h"

namespace {

constexpr uint8_t kCamp = 1;

// A player whose camp owns every city, and who opens the map for the first time.
struct General : Phone {
    explicit General(uint8_t stateOfCities) {
        if (!started) return;
        SetUser(World()->CreateUser());
        GetUser()->data.level = 60;
        GetUser()->campWar.camp = kCamp;
        const auto& cities = CampWarSystem()->GetMap().Cities();
        qo_lib::QoPacket told(qo_lib::QoPacket::kMaxCapacity);
        WriteFields(told, static_cast<int16_t>(cities.size()));
        for (const auto& city : cities) {
            CampWarCityRecord record;
            record.camp = kCamp;
            record.SerializeBase(WriteFields(told, int32_t{city->GetId()}));
            told << stateOfCities;
        }
        told.BeginRead();
        CampWarSystem()->ProcessCmd(s2c_camp_war::kOpened, told);
    }

    CGameBaseLayer* OpenMap() { return scene->Add(CWindowRegistration::Find(kFuncCampWar)->make()); }
};

// Goal: under 50 ms, with the frame that shows it.
void OpenTheCampWar(benchmark::State& state) {
    General phone(kCityPeace);
    if (!phone.started) return state.SkipWithError("the client does not start");
    for (auto _ : state) {
        CGameBaseLayer* map = phone.OpenMap();
        phone.host.Frames();
        if (!map) return state.SkipWithError("the map does not open");
        map->CloseUI();
        state.PauseTiming();
        phone.host.Frames(3);  // releases its sheets, so that it is loaded again each time
        state.ResumeTiming();
    }
}
BENCHMARK(OpenTheCampWar)->Unit(benchmark::kMillisecond);

// Goal: under 1 ms without rasterising, while it is dragged and every city burns.
void FrameOfTheBurningMap(benchmark::State& state) {
    constexpr int kView = 1;
    General phone(kCityFight);
    CGameBaseLayer* map = phone.started ? phone.OpenMap() : nullptr;
    auto* view = map ? map->Find<engine::ScrollView>(kView) : nullptr;
    if (!view) return state.SkipWithError("the map does not open");
    engine::AwaitBackgroundTextures();
    phone.host.Frames(2);
    engine::Engine& engine = phone.host.GetEngine();
    size_t drawCalls = 0;
    for (auto _ : state) {
        const engine::Vec2 next = view->Offset() + engine::Vec2{15, 15};
        view->ScrollTo(next.x < 0 ? next : view->SmallestOffset());
        engine.Step(0.025f);
        drawCalls = std::max(drawCalls, engine.Record().DrawCalls());
    }
    state.counters["draw calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(FrameOfTheBurningMap)->Unit(benchmark::kMicrosecond);

// Goal: under 0.1 ms, from the capital of one camp to that of another.
void WayAcrossTheMap(benchmark::State& state) {
    General phone(kCityPeace);
    if (!phone.started) return state.SkipWithError("the client does not start");
    std::vector<int> way;
    for (auto _ : state) {
        way.clear();
        if (!CampWarSystem()->GetMap().GetWay(1, 3, kCamp, way)) return state.SkipWithError("there is no way");
    }
}
BENCHMARK(WayAcrossTheMap)->Unit(benchmark::kMicrosecond);

}  // namespace
