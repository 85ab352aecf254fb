/*
 * Measures a window of fifty item icons that opens and closes, a grid of two thousand reward icons
 * that opens, and single frames of that grid as it scrolls. Each benchmark starts its own Phone,
 * adds a window to its scene and lets the headless host or its engine run the frames. A client
 * that does not start ends the benchmark with an error. The icon window borrows its items from the
 * benchmark, while the grid window makes up the content of a cell from the cell's index.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/client/phone.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/scroll_view.h"
#include "common/systems/item/item_system.h"
#include "engine/render/canvas.h"

using namespace engine;

namespace {

constexpr size_t kIcons = 50;

class CIconWindow : public CGameBaseLayer {
public:
    explicit CIconWindow(const std::vector<CItemBaseClass>& items) : m_items(items) {}

    bool init() override {
        if (!LoadLayout("res/desc_back.ExportJson")) return false;
        SetReturn("button_23.png");
        auto& grid = Put<CGameScrollView>(At(30, 50), Size{900, 450});
        for (size_t i = 0; i < m_items.size(); ++i) {
            const Ref<CGameItemIcon> icon = CGameItemIcon::CreateItemIcon(&m_items[i], 2 + 7 * i, true);
            if (!icon) return false;
            // Ten icons to a row, 90 apart: icon 23 lands at (315, 225), and the last, 49, at
            // (855, 405), which is still inside the 900 by 450 view.
            MakeButton(*grid.Add(icon, At(45 + 90 * (i % 10), 45 + 90 * (i / 10))), [] {});
        }
        return true;
    }

private:
    // Borrowed, and init hands out pointers to its elements, so the vector has to outlive the
    // window and must not grow while the window is open.
    const std::vector<CItemBaseClass>& m_items;
};

// A bag of as many items as a player can have, in more columns than any window has.
class CGridWindow : public CGameBaseLayer {
public:
    bool init() override {
        const Ref<Widget> sample = create<Widget>();
        sample->SetSize({108, 108});
        grid = &Put<CGridList>(At(30, 30).Anchor(kBottomLeft), Size{650, 540}, sample, [](CWidgets& cell, int index) {
            const std::vector<const CItemBaseClass*>& items = ItemSystem_Shared()->AllItems();
            // The modulo starts the items again when they run out: with 300 items, cell 700 shows
            // item 100, with 702 as its second number.
            const SReward reward{static_cast<int32_t>(items[index % items.size()]->id), 2 + index};
            cell.Root()->Add(CreateRewardIcon(reward), At(cell.Root()->Middle()));
        });
        grid->Refill(2000);
        return true;
    }

    // Null until init has run. FrameOfAScrollingGrid uses it as soon as the window is added.
    CGridList* grid = nullptr;
};

// Goal: under 10 ms from the second time on, with a frame that shows the window and one after it.
void OpenAndCloseFiftyIcons(benchmark::State& state) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");

    const std::vector<const CItemBaseClass*>& all = ItemSystem_Shared()->AllItems();
    std::vector<CItemBaseClass> items;
    for (size_t i = 0; i < kIcons; ++i) {
        // Spreads the picks evenly over all items: of 500, pick 7 is item 70. It is a copy, so the
        // change of picture below leaves the shared item as it was.
        CItemBaseClass& item = items.emplace_back(*all[i * all.size() / kIcons]);
        if (!FindFrame(item.icon)) item.icon = "head1000.png";
    }

    const auto openAndClose = [&] {
        CIconWindow* window = phone.scene->Add(create<CIconWindow>(items));
        if (!window) return false;
        phone.host.Frames();
        window->CloseUI();
        phone.host.Frames();
        return true;
    };
    // The first opening stays outside the timing, as the goal counts from the second one. It is
    // also the only one whose result is checked.
    if (!openAndClose()) return state.SkipWithError("the window does not open");
    for (auto _ : state) openAndClose();
}
BENCHMARK(OpenAndCloseFiftyIcons)->Unit(benchmark::kMillisecond);

// Goal: under 25 ms, with the frame that shows it.
void OpenAGridOfTwoThousand(benchmark::State& state) {
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    for (auto _ : state) {
        CGridWindow& window = *phone.scene->Add(create<CGridWindow>());
        phone.host.Frames();
        window.CloseUI();
    }
}
BENCHMARK(OpenAGridOfTwoThousand)->Unit(benchmark::kMillisecond);

// Goal: under 1 ms without rasterising and under 30 draw calls, even when each frame shows a new row.
void FrameOfAScrollingGrid(benchmark::State& state) {
    constexpr size_t kMostDrawCalls = 29;
    Phone phone;
    if (!phone.started) return state.SkipWithError("the client does not start");
    CGridList& grid = *phone.scene->Add(create<CGridWindow>())->grid;
    Engine& engine = phone.host.GetEngine();
    size_t drawCalls = 0;
    for (auto _ : state) {
        // Moves by 110 a frame, a little more than the 108 of a cell, and jumps back to the
        // smallest offset once it has reached 0, so the scrolling lasts for as many iterations as
        // are asked for.
        grid.ScrollTo({0, grid.Offset().y < 0 ? grid.Offset().y + 110 : grid.SmallestOffset().y});
        engine.Step(0.025f);
        // Keeps the worst frame and not an average, so that a single frame over the limit is
        // enough to fail.
        drawCalls = std::max(drawCalls, engine.Record().DrawCalls());
    }
    // An empty grid would be quick to draw and would pass for a good result.
    if (ShownTexts(grid).empty()) state.SkipWithError("the grid shows no icons");
    if (drawCalls > kMostDrawCalls) state.SkipWithError("too many draw calls");
    state.counters["draw calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(FrameOfAScrollingGrid)->Unit(benchmark::kMicrosecond);

}  // namespace
