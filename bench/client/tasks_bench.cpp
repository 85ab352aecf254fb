#include <benchmark/benchmark.h>

#include "bench/client/phone.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/task/task_window.h"
#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "common/world/world.h"

namespace {

// Goal: under 25 ms for a player with the maximum number of tasks, including the frame that shows them.
void OpenTheTasks(benchmark::State& state) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    CUserTask& tasks = TaskSystem()->RecordOf(*GetUser());
    for (const STaskInfo* task : ResGetAllTask()) tasks.AddTask(*task);
    for (auto _ : state) {
        CGameTaskOpenUI* window = phone.scene->Add(engine::create<CGameTaskOpenUI>());
        phone.host.Frames();
        if (!window || ShownTexts(*window).empty()) return state.SkipWithError("the window does not open");
        window->CloseUI();
    }
}
BENCHMARK(OpenTheTasks)->Unit(benchmark::kMillisecond);

// Goal: under 0.2 ms; it runs once a second.
void LookAtTheTasks(benchmark::State& state) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    CUserTask& tasks = TaskSystem()->RecordOf(*GetUser());
    for (const STaskInfo* task : ResGetAllTask()) tasks.AddTask(*task);
    for (auto _ : state) TaskSystem()->OnTimer(1);
}
BENCHMARK(LookAtTheTasks)->Unit(benchmark::kMicrosecond);

}  // namespace
