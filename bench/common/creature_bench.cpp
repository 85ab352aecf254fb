#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "bench/common/rules_bench.h"
#include "common/expr/game_expression.h"
#include "common/model/action.h"
#include "common/model/map.h"
#include "common/model/npc.h"
#include "common/systems/hero/hero_system.h"

namespace {

constexpr uint32_t kHeroId = 101;

// Goal: under 10 µs.
void RecomputeAttributes(benchmark::State& state) {
    const BenchRules rules;
    CGameNpc* hero = HeroSystem_Shared()->CreateNpc(kHeroId);
    for (auto _ : state) hero->data.Recompute();
}
BENCHMARK(RecomputeAttributes);

// Goal: no memory allocated.
void FrameOfAHundredWalkers(benchmark::State& state) {
    BenchRules rules;
    CMap* map = MapSystem_Shared()->CreateDefaultMap();
    for (int i = 0; i < 100; ++i) {
        CGameNpc* npc = HeroSystem_Shared()->CreateNpc(kHeroId);
        npc->ResumeInitState(true);
        npc->EnterMap(map, i * 10.0f);
        npc->Action().SetMoveBy(i % 2 ? 1 : -1);
    }
    rules.Step(16);
    size_t allocations = 0;
    for (auto _ : state) {
        const size_t before = AllocationCount();
        MapSystem_Shared()->Tick(16);
        allocations += AllocationCount() - before;
    }
    if (allocations) state.SkipWithError("a map's tick allocates memory");
}
BENCHMARK(FrameOfAHundredWalkers);

// Goal: no memory allocated.
void EvaluateInAContext(benchmark::State& state) {
    const BenchRules rules;
    qo_lib::QoExpr* expr = GameExpr()->AnalyseExpr("3*12+7");
    const SExprContent content(HeroSystem_Shared()->CreateNpc(kHeroId));
    const size_t before = AllocationCount();
    for (auto _ : state) benchmark::DoNotOptimize(GameExpr()->GetExprInteger(expr, content));
    if (AllocationCount() != before) state.SkipWithError("evaluating allocates memory");
}
BENCHMARK(EvaluateInAContext);

}  // namespace
