/*
 * Measures whole frames on a headless host: a step of the engine, then the recording of its draw
 * calls. Crowd supplies the running scene, and each benchmark changes it, lets some frames pass
 * and compares AllocationCount before and after the loop. A missed goal for memory or draw calls
 * is reported through SkipWithError, so it shows as an error and not just as a worse number.
 */
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/host/headless.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"
#include "engine/tree/clock.h"
#include "engine/tree/scene.h"

namespace {

using namespace engine;

constexpr int kSpriteCount = 2000;
constexpr size_t kMostDrawCalls = 6;

// A running scene full of sprites, each from a different sheet than the one before it.
struct Crowd {
    Crowd() {
        Ref<Texture> sheets[3];
        for (Ref<Texture>& sheet : sheets) sheet = MakeRef<Texture>(Image(256, 256, kWhite));
        for (int i = 0; i < kSpriteCount; ++i) {
            // Neighbours in the list never share a texture, so merging only adjacent sprites would
            // take 2000 draw calls. They also overlap, being 32 wide and high but only 18 and 15
            // apart: sprite 51 sits at (38, 35).
            const Frame frame{sheets[i % std::size(sheets)], {i % 8 * 32.0f, 0, 32, 32}, {}};
            scene->Put<Sprite>(At(i % 50 * 18.0f + 20, i / 50 * 15.0f + 20), frame);
        }
        ShowScene(scene);
    }

    const Canvas& NextFrame() {
        host.GetEngine().Step(FrameInterval());
        return host.GetEngine().Record();
    }

    // The host is declared before the scene, so the engine exists when the scene is created and is
    // still there when the scene's reference is released.
    Headless host{TOLVARNE_ASSETS, TOLVARNE_ASSETS "/../bench_files", {960, 640}};
    const Ref<Scene> scene = create<Scene>();
};

// Goal: under 1 ms without rasterising, and at most 6 draw calls.
void FrameOfMovingSprites(benchmark::State& state) {
    Crowd crowd;
    for (const Ref<Node>& sprite : crowd.scene->Children()) {
        // The two moves cancel out, so each sprite returns every two seconds and the crowd stays
        // on the screen however long the loop runs.
        sprite->Run(act::Forever(act::Sequence({act::MoveBy(1, {20, 10}), act::MoveBy(1, {-20, -10})})));
    }
    // Memory that is only needed for the first frames is allocated here, before the count is
    // taken.
    crowd.host.Frames(2);
    const size_t before = AllocationCount();
    for (auto _ : state) crowd.NextFrame();
    if (AllocationCount() != before) state.SkipWithError("running actions allocate memory");

    const Canvas& canvas = crowd.NextFrame();
    state.counters["draw calls"] = static_cast<double>(canvas.DrawCalls());
    // A sprite is two triangles, so 4000 are expected; without this check, sprites left out would
    // make the frame look fast.
    if (canvas.TriangleCount() != 2 * kSpriteCount) state.SkipWithError("not all sprites are drawn");
    if (canvas.DrawCalls() > kMostDrawCalls) state.SkipWithError("too many draw calls");
}
BENCHMARK(FrameOfMovingSprites)->Unit(benchmark::kMicrosecond);

// Goal: no memory allocated.
void FrameAtRest(benchmark::State& state) {
    Crowd crowd;
    Node& window = crowd.scene->Put<ColorLayer>(At(100, 100), kBlack, Size{400, 300});
    window.SetClips(true);
    window.SwallowTouches();
    window.StartUpdates();
    // A wait of a billion seconds keeps an action running throughout the benchmark without
    // changing anything on the screen.
    window.Run(act::Wait(1e9f));
    window.Put<Label>(At(200, 150), "Nothing moves", TextStyle{});
    crowd.host.Frames(2);

    const size_t before = AllocationCount();
    for (auto _ : state) crowd.NextFrame();
    if (AllocationCount() != before) state.SkipWithError("a frame at rest allocates memory");
}
BENCHMARK(FrameAtRest)->Unit(benchmark::kMicrosecond);

// Goal: no memory allocated, and one draw call for each sheet.
void FrameOfFigures(benchmark::State& state) {
    Crowd crowd;
    // Only the host and the empty scene are wanted here; the sprites' three sheets would add to
    // the draw calls.
    crowd.scene->RemoveChildren();
    for (int i = 0; i < 100; ++i) {
        Node& place = crowd.scene->Put<Node>(At(i * 9.0f, 200));
        place.Add(create<Skeleton>("res/npc/knight.json", "res/npc/knight.atlas"))->Play("skill", true);
    }
    crowd.scene->Add(Armature::FromFile("res/texiao/kuangtexiao.ExportJson"), At(480, 500))->Play("Animation3");
    crowd.host.Wait(2);

    const size_t before = AllocationCount();
    for (auto _ : state) crowd.NextFrame();
    if (AllocationCount() != before) state.SkipWithError("playing figures allocate memory");
    // The hundred skeletons share one atlas and the armature brings the second sheet.
    if (crowd.NextFrame().DrawCalls() > 2) state.SkipWithError("too many draw calls");
}
BENCHMARK(FrameOfFigures)->Unit(benchmark::kMicrosecond);

}  // namespace
