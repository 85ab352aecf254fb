/*
 * Measures fights that run without a screen: whole fights of five against five, ticks of a hundred
 * fighters, ticks of twenty fights at once, and frames in which a team has no foes. MakeTeam
 * supplies the fighters for all of them. The first three fix the random seed, so that a run can be
 * repeated, and the last one fails if a frame allocates memory.
 */
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "bench/common/rules_bench.h"
#include "common/battle/headless/headless_fight.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/systems/arena/fighters.h"

namespace {

constexpr uint16_t kFirstHero = 101;
constexpr int kHeroKinds = 12;

// Sample heroes with all their skills, from the given one on.
std::vector<CGameNpc*> MakeTeam(int first, int count) {
    std::vector<CGameNpc*> team;
    for (int i = first; i < first + count; ++i) {
        // The kinds start again after the twelfth: five heroes from 10 on are 111, 112, 101, 102
        // and 103.
        team.push_back(CreateEnemy({static_cast<uint16_t>(kFirstHero + i % kHeroKinds), 40, 3, 12}));
        team.back()->fightHero = true;
    }
    return team;
}

// Goal: over 2,000 times real time. The argument makes it a lane fight.
void FiveAgainstFive(benchmark::State& state) {
    BenchRules rules;
    qo_lib::qoRandomSeed(1);
    const SFightSetup setup{MakeTeam(0, 5), nullptr, MakeTeam(5, 5), state.range(0) != 0};
    double seconds = 0;
    for (auto _ : state) seconds += CHeadlessFight(rules, setup).Play().duration / 1000.0;
    // One sum, shown in two ways: a hundred fights of 60 seconds that take 2 seconds to compute
    // give 3,000 times real time and 60 seconds a fight.
    state.counters["times_real_time"] = {seconds, benchmark::Counter::kIsRate};
    state.counters["seconds_a_fight"] = {seconds, benchmark::Counter::kAvgIterations};
}
BENCHMARK(FiveAgainstFive)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// Goal: under 200 µs. Nobody dies, so all hundred keep fighting.
void TickOfAHundredFighters(benchmark::State& state) {
    BenchRules rules;
    qo_lib::qoRandomSeed(1);
    SFightSetup setup{{}, nullptr, {}, state.range(0) != 0};
    for (int i = 0; i < 50; ++i) {  // alternating, because an AI only sees the first twenty creatures on its map
        setup.heroes.push_back(MakeTeam(i, 1)[0]);
        setup.rivals.push_back(MakeTeam(i, 1)[0]);
    }

    std::unique_ptr<CHeadlessFight> fight;
    for (auto _ : state) {
        // An iteration is one step of the running fight. The first one, and any that finds the
        // fight over, builds a new fight instead, outside the timing.
        if (fight && fight->Step()) continue;
        state.PauseTiming();
        // The old fight has to go first: make_unique alone would build the new one from the same
        // fighters while the old one still existed.
        fight.reset();
        fight = std::make_unique<CHeadlessFight>(rules, setup);
        float x = 300;
        for (CGameCreature* creature : fight->GetMap()->GetCreatures()) {
            creature->traits.keepAlive = 1;
            // Lines them up 5 apart from 305 on, so that a hundred of them end at 800, close
            // enough to keep meeting.
            creature->SetPosition(x += 5);
        }
        state.ResumeTiming();
    }
}
BENCHMARK(TickOfAHundredFighters)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(3600);

// Goal: under 2 ms. What a server computes for twenty fights of five against five, in which nobody dies.
void TickOfTwentyServerFights(benchmark::State& state) {
    BenchRules rules;
    rules.runsFights = true;
    qo_lib::qoRandomSeed(1);
    for (int fight = 0; fight < 20; ++fight) {
        CMap* map = MapSystem_Shared()->CreateMap(1);
        map->type = kMapDuel;
        for (int place = 0; place < 10; ++place) {
            SArenaPlace arena;
            // Places 0 to 4 are one side and 5 to 9 the other, in a row from 300 to 660.
            arena.side = static_cast<int8_t>(place / 5);
            arena.station = {static_cast<float>(300 + 40 * place), 0, 0};
            arena.ai = "clever";
            CGameNpc* fighter = MakeTeam(place, 1)[0];
            EnterArena(*fighter, *map, arena);
            fighter->traits.keepAlive = 1;
        }
    }
    for (auto _ : state) rules.Step(CHeadlessFight::kFrameTime);
}
BENCHMARK(TickOfTwentyServerFights)->Unit(benchmark::kMicrosecond)->Iterations(3600);

// Goal: no memory allocated.
void FrameOfFightersWithoutFoes(benchmark::State& state) {
    BenchRules rules;
    const CHeadlessFight fight(rules, {MakeTeam(0, 5), nullptr, {}, state.range(0) != 0});
    // A hundred steps come before the counting, so that only the fighters' idle state is judged
    // and not their start.
    for (int i = 0; i < 100; ++i) rules.Step(100);
    size_t allocations = 0;
    for (auto _ : state) {
        const size_t before = AllocationCount();
        rules.Step(CHeadlessFight::kFrameTime);
        allocations += AllocationCount() - before;
    }
    if (allocations) state.SkipWithError("fighters with nothing to do allocate memory");
}
BENCHMARK(FrameOfFightersWithoutFoes)->Arg(0)->Arg(1)->Iterations(2000);

}  // namespace
