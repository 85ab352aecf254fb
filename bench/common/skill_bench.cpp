/*
 * Times ticks of the shared rules with a hundred fighting npcs on one map. Each benchmark sets up
 * its own rules, fills the map with MakeCrowd, gives orders through Attack and then measures Step.
 * The first reports only time, while the second also counts allocations around each step and fails
 * if there were any.
 */
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "bench/common/rules_bench.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/hero/hero_system.h"

namespace {

constexpr uint32_t kSwordsman = 101;
constexpr uint32_t kArcher = 102;
constexpr uint32_t kMark = 1;

// Fifty pairs of foes.
std::vector<CGameNpc*> MakeCrowd(uint32_t npcId, float gap) {
    CMap* map = MapSystem_Shared()->CreateDefaultMap();
    std::vector<CGameNpc*> crowd;
    for (int i = 0; i < 100; ++i) {
        CGameNpc* npc = crowd.emplace_back(HeroSystem_Shared()->CreateNpc(npcId));
        npc->ResumeInitState(true);
        npc->side = static_cast<int8_t>(i % 2);
        npc->direction.x = npc->side ? -1 : 1;
        npc->traits.keepAlive = 1;
        // Npcs 2k and 2k + 1 form a pair around 200 * k, and the odd one is shifted by the gap.
        // With a gap of 80, numbers 6 and 7 enter at 600 and 680, facing each other.
        npc->EnterMap(map, static_cast<float>(i / 2) * 200 + (npc->side ? gap : 0));
    }
    return crowd;
}

void Attack(CGameNpc* npc) {
    SkillSystem_Shared()->GetOperator()->UseSkill(npc, npc->Skills().GetDefaultSkill(), {}, true);
}

// Goal: under 200 µs.
void TickOfAHundredFencers(benchmark::State& state) {
    BenchRules rules;
    const std::vector<CGameNpc*> crowd = MakeCrowd(kSwordsman, 80);
    for (auto _ : state) {
        for (CGameNpc* npc : crowd) Attack(npc);
        rules.Step(25);
    }
}
BENCHMARK(TickOfAHundredFencers);

// Goal: no memory allocated.
void TickOfAHundredMissilesAndEffects(benchmark::State& state) {
    BenchRules rules;
    for (CGameNpc* npc : MakeCrowd(kArcher, 80)) {
        Attack(npc);
        npc->Effects().AddEffect(kMark, nullptr, 0, 0, 0, kDamageBySkill, false);
    }
    rules.Step(1);
    rules.Step(1);
    size_t allocations = 0;
    for (auto _ : state) {
        const size_t before = AllocationCount();
        // The step is 0 so that missiles and effects stay under way, however many iterations run.
        rules.Step(0);
        allocations += AllocationCount() - before;
    }
    if (allocations) state.SkipWithError("a tick in which nothing starts or ends allocates memory");
}
BENCHMARK(TickOfAHundredMissilesAndEffects);

}  // namespace
