/*
 * Measures how long the client takes to turn the server's answer into a fight on the screen. Each
 * pass leaves the last fight, opens the next stage and builds the answer itself, all with the
 * timer paused; then ProcessCmd and one engine step are timed. The scene is checked afterwards, so
 * an answer that starts no fight fails the run.
 */
#include <benchmark/benchmark.h>

#include "bench/client/phone.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/battle_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/world.h"

namespace {

// From the server's answer to the first frame of the fight. Goal: under 100 ms, also for a chapter that hasn't been
// shown yet.
void EntryOfAStage(benchmark::State& state) {
    constexpr uint32_t kFirstHero = 101;
    constexpr int kStages = 30;
    Phone phone;
    if (!phone.started || !App()->SetCurStage("gs_game")) return state.SkipWithError("the client does not start");
    CGameUser& user = *World()->CreateUser();
    SetUser(&user);
    user.data.level = 80;
    user.stamina.points = 999;
    for (uint32_t i = 0; i < kLineUpSize; ++i) {
        user.GetHeroes().AddHero(HeroSystem_Shared()->CreateNpc(kFirstHero + i));
    }
    int32_t stageId = 0;
    for (auto _ : state) {
        state.PauseTiming();
        MapSystem()->Leave();
        phone.host.Frames(2);
        // Runs from 1 to 30 and then starts again at 1, so 60 iterations enter each stage twice.
        stageId = stageId % kStages + 1;
        // For stage 5, stage 4 gets one star and stage 5 none, as if the player had just reached
        // it.
        user.GetBattle().SetBattleStar(stageId - 1, 1);
        user.GetBattle().SetBattleStar(stageId, 0);
        if (BattleSystem()->EnterBattle(stageId, kMapGeneral, {{0, 1, 2, 3, 4}, {}}) != kBattleOk) {
            return state.SkipWithError("the stage is closed");
        }
        Result<EBattleError, SBattleEntry> entry;
        entry.value.stageId = stageId;
        qo_lib::QoPacket answer(qo_lib::QoPacket::kMaxCapacity);
        WritePacket(answer, entry).BeginRead();
        state.ResumeTiming();

        BattleSystem()->ProcessCmd(s2c_battle::kEntered, answer);
        phone.host.GetEngine().Step(0.025f);
        if (!MapSystem()->GetCurScene()) return state.SkipWithError("there is no fight");
    }
}
BENCHMARK(EntryOfAStage)->Unit(benchmark::kMillisecond)->Iterations(60);

}  // namespace
