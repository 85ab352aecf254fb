/*
 * Measures opening the bag of a player with 2,000 stacks, and a frame of it while it scrolls. Both
 * benchmarks build a Collector, which fills the bag through the shared ItemSystem, and open the
 * window with OpenBag. Filling happens before the timed loop, so it doesn't count. A client that
 * fails to start ends the run with an error.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/client/phone.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/item/bag/backpack.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "engine/render/canvas.h"

namespace {

// A player with 2,000 stacks of all kinds in the bag.
struct Collector : Phone {
    Collector() {
        constexpr int kStacks = 2000;
        if (!started) return;
        SetUser(World()->CreateUser());
        const std::vector<const CItemBaseClass*>& all = ItemSystem_Shared()->AllItems();
        // next walks round the list of kinds, while grid moves on only when a stack is stored, so
        // a skipped kind leaves no gap. With 300 kinds, a next of 300 is kind 0 again. At least
        // one kind must have a bag type not above kBagGeneral for the loop to end.
        for (int grid = 0, next = 0; grid < kStacks; ++next) {
            const CItemBaseClass& kind = *all[next % all.size()];
            if (kind.GetBagType() > kBagGeneral) continue;
            std::unique_ptr<CItemInstance> item = ItemSystem_Shared()->CreateItem(kind.id);
            item->count = 2 + next;
            GetUser()->GetBags().PushItem(std::move(item), grid++, kItemLogNone);
        }
    }

    CGameBackpack* OpenBag() { return scene->Add(engine::create<CGameBackpack>()); }
};

// Goal: under 25 ms, with the frame that shows it.
void OpenTheBag(benchmark::State& state) {
    Collector phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    for (auto _ : state) {
        CGameBackpack* bag = phone.OpenBag();
        phone.host.Frames();
        if (!bag || ShownTexts(*bag).empty()) return state.SkipWithError("the bag does not open");
        bag->CloseUI();
    }
}
BENCHMARK(OpenTheBag)->Unit(benchmark::kMillisecond);

// Goal: under 1 ms without rasterising and under 30 draw calls, at a finger's quickest pace.
void FrameOfTheScrollingBag(benchmark::State& state) {
    constexpr int kGrid = 11;
    constexpr size_t kMostDrawCalls = 29;
    Collector phone;
    CGameBackpack* bag = phone.started ? phone.OpenBag() : nullptr;
    if (!bag) return state.SkipWithError("the bag does not open");
    auto& grid = dynamic_cast<CGridList&>(*bag->Find(kGrid)->Children().at(0));
    engine::Engine& engine = phone.host.GetEngine();
    size_t drawCalls = 0;
    for (auto _ : state) {
        // From -100 it asks for -40, then for 20; once the offset is no longer below 0, the next
        // frame jumps back to the far end.
        grid.ScrollTo({0, grid.Offset().y < 0 ? grid.Offset().y + 60 : grid.SmallestOffset().y});
        engine.Step(0.025f);
        drawCalls = std::max(drawCalls, engine.Record().DrawCalls());
    }
    if (drawCalls > kMostDrawCalls) state.SkipWithError("too many draw calls");
    state.counters["draw calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(FrameOfTheScrollingBag)->Unit(benchmark::kMicrosecond);

}  // namespace
