/*
 * Measures three pieces of the game's rules: recomputing a hero's attributes, a map's tick with a
 * hundred walkers, and running a list of expressions. The last two also compare the allocation
 * count before and after, and fail if it has changed.
 */
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "bench/common/rules_bench.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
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
        // Neighbours stand 10 apart and set off in opposite directions: odd ones with 1, even ones
        // with -1.
        npc->Action().SetMoveBy(i % 2 ? 1 : -1);
    }
    // One step before the counting starts, so that what the first tick sets up is not held against
    // the later ones.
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
    CGameExpression::ExprList statements;
    // Parsed once, out here, so that the loop measures only the execution.
    GameExpr()->AnalyseExprList("AddPhyD(GetSelfStr*2+HeroLevel,10);AddHp(Max(GetMaxHp*0.1,1));SetUnState(0)",
                                statements);
    const SExprContent content(HeroSystem_Shared()->CreateNpc(kHeroId));
    const size_t before = AllocationCount();
    bool reverse = true;
    for (auto _ : state) {
        GameExpr()->ExecuteExprList(statements, content, reverse = !reverse);
        // Emptied on each pass, so that the damage of earlier passes does not pile up in the list.
        GameExpr()->DamageList().clear();
    }
    if (AllocationCount() != before) state.SkipWithError("evaluating allocates memory");
}
BENCHMARK(EvaluateInAContext);

}  // namespace
