#include <benchmark/benchmark.h>

#include "bench/client/phone.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "common/world/world.h"

namespace {

// Goal: under 25 ms, with the frame that shows it. "fill" gives the player what makes its list the longest.
void OpenAWindow(benchmark::State& state, EFUNC_TYPE id, void (*fill)(CGameUser& user)) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    SetUser(World()->CreateUser());
    fill(*GetUser());
    for (auto _ : state) {
        CGameBaseLayer* window = phone.scene->Add(CWindowRegistration::Find(id)());
        phone.host.Frames();
        if (!window || ShownTexts(*window).empty()) return state.SkipWithError("it does not open");
        window->CloseUI();
    }
}

BENCHMARK_CAPTURE(OpenAWindow, recharge, kFuncRecharge, [](CGameUser&) {})->Unit(benchmark::kMillisecond);

}  // namespace
