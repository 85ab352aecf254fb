// Frames that are drawn completely, and those that the player waits for between two scenes.
//
// The software renderer draws them on this thread, whose CPU time is measured, and the limits are ratios within one
// run. So they are valid on every machine, however busy it is.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>

#include "bench/client/cpu_time.h"
#include "bench/client/sample_fight.h"
#include "client/boot/app_start.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/screen_fit.h"
#include "client/scene/hub/main_city.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/world.h"
#include "engine/host/headless.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/pictures/textures.h"
#include "engine/render/material.h"
#include "engine/services/files.h"
#include "engine/tree/scene.h"

using engine::Ref;

namespace {

constexpr char kFolder[] = TOLVARNE_ASSETS "/../drawn_bench_files";
constexpr float kFrameSeconds = 0.025f;

template <class Work>
double CpuOf(const Work& work) {
    const double start = CpuMilliseconds();
    work();
    return CpuMilliseconds() - start;
}

// What the city would cost if its sheets were decoded by the frame that shows them.
double CpuOfDecodingTheCity() {
    double sum = 0;
    for (const char* sheet : CGameMainCity::kSheets) {
        const std::string file = engine::SheetTextureFile(sheet);
        const engine::PngFile png{file, engine::ReadFile(file).value_or("")};
        sum += CpuOf([&png] { benchmark::DoNotOptimize(engine::DecodePng(png)); });
    }
    return sum;
}

// Builds without optimisation show the ratios, but slow down only one side of them.
void Limit(benchmark::State& state, double ratio, double most) {
    state.counters["ratio"] = ratio;
    state.counters["most"] = most;
#ifdef NDEBUG
    if (!(ratio <= most)) state.SkipWithError("a frame takes too long to draw");
#endif
}

// A started client that has shown the title for a moment.
struct DrawnGame {
    DrawnGame() {
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
        setenv("LP_NUM_THREADS", "0", 1);
        // Freed memory stays with the process: on some machines fresh pages cost more than the drawing.
        mallopt(M_MMAP_THRESHOLD, 1 << 30);
        mallopt(M_TRIM_THRESHOLD, 1 << 30);
        std::ofstream(engine::WritableFolder() + "client_engine.ini") << "[net]\n";  // silent
        engine::PutSearchPathFirst(kFolder);
        g_bOpenPlugins = false;
        started = InitApp();
        ViewAutoScale();
        host.Frames(20);
        Frame();
    }

    void EnterCity() {
        SetUser(World()->CreateUser());
        GetUser()->data.level = 40;
        for (int slot = 0; slot < kLineUpSize; ++slot) {
            GetUser()->GetHeroes()._AddHero(HeroSystem_Shared()->CreateNpc(101 + slot));
            GetUser()->GetBattle().lineUps[UserBattle::kGeneral][slot] = slot;
        }
        App()->SetCurStage("gs_game");
    }

    void Frame() {
        host.GetEngine().Step(kFrameSeconds);
        host.Picture();
    }
    // The fastest of some, because whatever disturbs a measurement adds to it.
    double CpuOfFrame() {
        double least = CpuOf([this] { Frame(); });
        for (int i = 0; i < 9; ++i) least = std::min(least, CpuOf([this] { Frame(); }));
        return least;
    }

    // Four pictures that fill the screen, with the shortest program. It takes the place of the running scene.
    double CpuOfPlainScreen() {
        const Ref<engine::Scene> scene = engine::create<engine::Scene>();
        const engine::SheetHold sheet("res/plist/picture_8.plist");
        const auto program =
            engine::MakeRef<engine::Material>("void main() { gl_FragColor = texture2D(u_texture, v_uv) * v_color; }");
        for (int layer = 0; layer < 4; ++layer) {
            scene->Put<engine::Sprite>(engine::At(scene->Middle()), "picture_01.png").SetMaterial(program);
        }
        engine::ShowScene(scene);
        Frame();
        return CpuOfFrame();
    }

    engine::Headless host{TOLVARNE_ASSETS, kFolder, {960, 640}};
    const CAppServices services;
    bool started = false;
};

void DrawnFrameOfTheCity(benchmark::State& state) {
    constexpr double kMostPlainScreens = 3.5;
    DrawnGame game;
    if (!game.started) return state.SkipWithError("the client does not start");
    game.EnterCity();
    game.host.Wait(5);
    for (auto _ : state) game.Frame();
    const double city = game.CpuOfFrame();
    Limit(state, city / game.CpuOfPlainScreen(), kMostPlainScreens);
}
BENCHMARK(DrawnFrameOfTheCity)->Unit(benchmark::kMillisecond)->Iterations(10);

void DrawnFrameOfAFight(benchmark::State& state) {
    constexpr double kMostPlainScreens = 3.5;
    DrawnGame game;
    if (!game.started) return state.SkipWithError("the client does not start");
    game.EnterCity();
    const Ref<CMapScene> fight = BeginFight(1);
    game.host.Wait(2);
    for (auto _ : state) game.Frame();
    const double drawn = game.CpuOfFrame();
    Limit(state, drawn / game.CpuOfPlainScreen(), kMostPlainScreens);
}
BENCHMARK(DrawnFrameOfAFight)->Unit(benchmark::kMillisecond)->Iterations(10);

// From the end of a fight to the first frame of the city. Beyond an ordinary frame it costs a part of what decoding the
// city would.
void FirstFrameAfterAFight(benchmark::State& state) {
    constexpr double kMostDecodings = 0.5;
    DrawnGame game;
    if (!game.started) return state.SkipWithError("the client does not start");
    game.EnterCity();
    game.Frame();
    const double ordinary = game.CpuOfFrame();
    Ref<CMapScene> fight = BeginFight(0);
    for (int i = 0; i < 5; ++i) {
        game.host.Wait(2);
        game.Frame();
    }
    double back = 0;
    for (auto _ : state) {
        back = CpuOf([&] {
            EndFight(*fight);
            fight = nullptr;
            game.Frame();
        });
    }
    state.counters["ordinary ms"] = ordinary;
    Limit(state, (back - ordinary) / CpuOfDecodingTheCity(), kMostDecodings);
}
BENCHMARK(FirstFrameAfterAFight)->Unit(benchmark::kMillisecond)->Iterations(1);

// The same after the title, where the renderer also takes in the sheets. The first game of a process has to warm it up,
// so the best of three counts.
void FirstFrameOfTheCity(benchmark::State& state) {
    constexpr double kMostDecodings = 0.9;
    double least = INFINITY;
    for (auto _ : state) {
        state.PauseTiming();
        DrawnGame game;
        if (!game.started) return state.SkipWithError("the client does not start");
        state.ResumeTiming();
        const double first = CpuOf([&game] {
            game.EnterCity();
            game.Frame();
        });
        state.PauseTiming();
        least = std::min(least, (first - game.CpuOfFrame()) / CpuOfDecodingTheCity());
        state.ResumeTiming();
    }
    Limit(state, least, kMostDecodings);
}
BENCHMARK(FirstFrameOfTheCity)->Unit(benchmark::kMillisecond)->Iterations(3);

// Goal: under 1 ms without drawing, and the picture has been decoded ahead.
void FrameOfTheFirstSummons(benchmark::State& state) {
    constexpr int kSummoner = 109;
    constexpr char kSummons[] = "AddBattleNpc(251,20,0,100,12)";
    DrawnGame game;
    if (!game.started) return state.SkipWithError("the client does not start");
    game.EnterCity();
    const Ref<CMapScene> fight = BeginFight(0);
    CGameNpc* caster = CreateEnemy({kSummoner, 20, 3, 7});
    PrepareFighter(*caster, kOwnSide);
    caster->EnterMap(fight->GetMap(), 200);
    game.host.Wait(1);
    qo_lib::QoExpr* formula = GameExpr()->AnalyseExpr(kSummons);
    for (auto _ : state) {
        GameExpr()->ExecuteExpr(formula, SExprContent(caster));
        game.host.GetEngine().Step(kFrameSeconds);
        game.host.GetEngine().Record();
    }
    if (caster->children.empty()) return state.SkipWithError("nobody has come");
    if (engine::LoadTexture("res/npc/bramble.png")->AwaitsPixels()) state.SkipWithError("its picture is not decoded");
}
BENCHMARK(FrameOfTheFirstSummons)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
