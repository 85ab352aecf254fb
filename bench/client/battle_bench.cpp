/*
 * Measures fights on the client: an ordinary frame, a frame of an arena fight, the first frame of
 * a fight, and the memory that many fights leave behind. Each benchmark starts a Phone, enters the
 * stage gs_game and sets a user before it begins a fight. The frame benchmarks step the engine by
 * a fixed 0.025 s, so game time doesn't depend on the machine's speed. Setting up a fight is done
 * before the loop or with the timer paused, except where it is part of what is measured.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>

#include "bench/client/cpu_time.h"
#include "bench/client/phone.h"
#include "bench/client/sample_fight.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "common/battle/ai/ai_manager.h"
#include "common/battle/battle_events.h"
#include "common/battle/fighters.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "engine/figures/skeleton.h"
#include "engine/pictures/textures.h"
#include "engine/render/canvas.h"

using engine::Ref;

namespace {

constexpr float kFrameSeconds = 0.025f;

// Goal: under 1 ms without rasterising and under 30 draw calls; the worst frame under 8 ms.
void FrameOfAFight(benchmark::State& state) {
    constexpr size_t kMostDrawCalls = 29;
    constexpr int kFramesOfAFight = 800;
    Phone phone;
    if (!phone.started || !App()->SetCurStage("gs_game")) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    engine::Engine& machine = phone.host.GetEngine();
    Ref<CMapScene> scene;
    int frames = 0;
    size_t drawCalls = 0;
    double worst = 0;
    for (auto _ : state) {
        // A new fight begins every 800 frames, which is 20 s of game time. frames is already
        // raised when it gives the fight's number: at the first frame 1 / 800 is 0, and at the
        // 801st 801 / 800 is 1. The first time there is no scene to end.
        if (frames++ % kFramesOfAFight == 0) {
            state.PauseTiming();
            if (scene) EndFight(*scene);
            scene = BeginFight(frames / kFramesOfAFight);
            engine::AwaitBackgroundTextures();  // in a real fight they come while the fighters walk in
            phone.host.Frames(2);
            state.ResumeTiming();
        }
        const double start = CpuMilliseconds();
        machine.Step(kFrameSeconds);
        drawCalls = std::max(drawCalls, machine.Record().DrawCalls());
        // The clock started after any new fight was set up, so the worst frame holds only stepping
        // and recording.
        worst = std::max(worst, CpuMilliseconds() - start);
    }
    if (drawCalls > kMostDrawCalls) state.SkipWithError("too many draw calls");
    state.counters["draw calls"] = static_cast<double>(drawCalls);
    state.counters["worst ms"] = worst;
}
BENCHMARK(FrameOfAFight)->Unit(benchmark::kMicrosecond);

// What a server sends during a fight: everybody attacks a foe, or walks on.
void TellOfBlows(const std::vector<CGameNpc*>& fighters) {
    for (CGameNpc* npc : fighters) {
        // The pick may be the fighter itself, which the test for the same side covers too. With
        // five on each side, about half of them strike.
        const CGameNpc* foe = fighters[qo_lib::qoRandom() % fighters.size()];
        if (foe->side == npc->side) {
            npc->Action().SetMoveBy(0);
            continue;
        }
        if (auto* blow = npc->Action().Set<CActionLaunch>()) {
            blow->kind = kReleaseSkill;
            blow->skillId = npc->Skills().GetDefaultSkill()->id;
            blow->faceToX = foe->position.x;
            blow->results = {{foe->GetObjId(), true, blow->id}};
        }
        SDamageData damage;
        damage.creatureId = foe->GetObjId();
        damage.value = 1234;
        // The list lives only until the end of this pass and goes out by pointer, so receivers
        // have to read it during the broadcast.
        const DamageList damages = {damage};
        Broadcast(EVENT_RELEASE_DAMAGELIST, kReleaseSkill, static_cast<CGameCreature*>(npc), &damages);
    }
}

// Five against five in the arena, with the player's controls. Goal: under 1 ms without rasterising and under 30 draw
// calls.
void FrameOfAnArenaFight(benchmark::State& state) {
    constexpr size_t kMostDrawCalls = 29;
    constexpr int kFramesOfABlow = 40;
    Phone phone;
    if (!phone.started || !App()->SetCurStage("gs_game")) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    std::vector<CGameNpc*> fighters;
    for (int i = 0; i < 10; ++i) fighters.push_back(CreateEnemy({static_cast<uint16_t>(101 + i), 60, 4, 9}));
    // Index 0 is even, so the player's hero also ends up on the player's own side below.
    GetUser()->GetHeroes().AddHero(fighters[0]);
    GetUser()->SetServerFightHero(fighters[0]);
    CMap* map = MapSystem()->Begin(10, kMapOrvikArena);
    if (!map || !MapSystem()->Show()) return state.SkipWithError("there is no arena");
    // Even indexes stand at 400 down to 160, odd ones at 590 up to 830, so a gap of 190 parts the
    // two sides.
    for (int i = 0; i < 10; ++i) {
        PrepareFighter(*fighters[i], i % 2 ? kEnemySide : kOwnSide);
        fighters[i]->EnterMap(map, static_cast<float>(i % 2 ? 560 + 30 * i : 400 - 30 * i));
    }
    Broadcast(CEV_SERVER_FIGHT, int{kServerFightRuns});
    phone.host.Frames(2);
    engine::AwaitBackgroundTextures();

    engine::Engine& machine = phone.host.GetEngine();
    size_t drawCalls = 0;
    int frames = 0;
    for (auto _ : state) {
        // Blows come every 40 frames, once per second of game time, and sending them counts
        // towards the measured time.
        if (frames++ % kFramesOfABlow == 0) TellOfBlows(fighters);
        machine.Step(kFrameSeconds);
        drawCalls = std::max(drawCalls, machine.Record().DrawCalls());
    }
    if (drawCalls > kMostDrawCalls) state.SkipWithError("too many draw calls");
    state.counters["draw calls"] = static_cast<double>(drawCalls);
    GetUser()->SetServerFightHero(nullptr);
    MapSystem()->Leave();
}
BENCHMARK(FrameOfAnArenaFight)->Unit(benchmark::kMicrosecond);

// Goal: under 100 ms with ten figures that haven't been shown before.
void FirstFrameOfAFight(benchmark::State& state) {
    Phone phone;
    if (!phone.started || !App()->SetCurStage("gs_game")) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    Ref<CMapScene> scene;
    int fights = 0;
    for (auto _ : state) {
        state.PauseTiming();
        if (scene) EndFight(*scene);
        // This reference goes before the two frames and before the caches are emptied, so that the
        // next fight has to load its figures again.
        scene = nullptr;
        phone.host.Frames(2);
        engine::ForgetSkeletons();
        engine::ForgetTextures();
        state.ResumeTiming();
        scene = BeginFight(++fights);
        phone.host.GetEngine().Step(kFrameSeconds);
    }
}
BENCHMARK(FirstFrameOfAFight)->Unit(benchmark::kMillisecond);

// Goal: after 100 fights the client needs at most 2 % more memory than after 10.
void HundredFights(benchmark::State& state) {
    constexpr double kMostGrowth = 0.02;
    Phone phone;
    if (!phone.started || !App()->SetCurStage("gs_game")) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    double growth = 0;
    for (auto _ : state) {
        size_t afterTen = 0;
        for (int fight = 1; fight <= 100; ++fight) {
            const Ref<CMapScene> scene = BeginFight(fight);
            phone.host.Wait(8);
            EndFight(*scene);
            phone.host.Frames(2);
            // The first ten fights may load what later ones share, so the baseline is taken only
            // after them. From 50 MB then to 51.5 MB at the end, growth is 0.03, and the run
            // fails.
            if (fight == 10) afterTen = mallinfo2().uordblks;
        }
        growth = static_cast<double>(mallinfo2().uordblks) / static_cast<double>(afterTen) - 1;
    }
    state.counters["growth %"] = growth * 100;
    if (growth > kMostGrowth) state.SkipWithError("fights leave memory behind");
}
// One iteration already holds all hundred fights.
BENCHMARK(HundredFights)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
