#include <benchmark/benchmark.h>

#include <fstream>

#include "client/boot/app_start.h"
#include "client/boot/plugins.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/scroll_view.h"
#include "common/systems/item/item_system.h"
#include "engine/host/headless.h"
#include "engine/services/files.h"
#include "engine/tree/scene.h"

using namespace engine;

namespace {

constexpr char kFolder[] = TOLVARNE_ASSETS "/../kit_bench_files";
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
            MakeButton(*grid.Add(icon, At(45 + 90 * (i % 10), 45 + 90 * (i / 10))), [] {});
        }
        return true;
    }

private:
    const std::vector<CItemBaseClass>& m_items;
};

// Goal: under 10 ms from the second time on, with a frame that shows the window and one after it.
void OpenAndCloseFiftyIcons(benchmark::State& state) {
    Headless host{TOLVARNE_ASSETS, kFolder, {960, 640}};
    const CAppServices services;
    std::ofstream(WritableFolder() + "client_engine.ini") << "[net]\n";  // silent
    PutSearchPathFirst(kFolder);
    g_bOpenPlugins = false;
    if (!InitApp()) return state.SkipWithError("the client does not start");
    const SheetHold rims("res/plist/rims.plist");
    const Ref<Scene> scene = create<Scene>();
    const SheetHold common(kCommonSheet);
    ShowScene(scene);

    const std::vector<const CItemBaseClass*>& all = ItemSystem_Shared()->AllItems();
    std::vector<CItemBaseClass> items;
    for (size_t i = 0; i < kIcons; ++i) {
        CItemBaseClass& item = items.emplace_back(*all[i * all.size() / kIcons]);
        if (!FindFrame(item.icon)) item.icon = "head1000.png";
    }

    const auto openAndClose = [&] {
        CIconWindow* window = scene->Add(create<CIconWindow>(items));
        if (!window) return false;
        host.Frames();
        window->CloseUI();
        host.Frames();
        return true;
    };
    if (!openAndClose()) return state.SkipWithError("the window does not open");
    for (auto _ : state) openAndClose();
}
BENCHMARK(OpenAndCloseFiftyIcons)->Unit(benchmark::kMillisecond);

}  // namespace
