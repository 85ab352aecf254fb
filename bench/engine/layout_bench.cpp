#include "engine/layout/layout.h"

#include <benchmark/benchmark.h>

#include <fstream>

#include "engine/host/headless.h"
#include "engine/pictures/sheets.h"
#include "engine/services/files.h"
#include "engine/text/font.h"
#include "engine/tree/scene.h"

namespace {

using namespace engine;

constexpr int kRows = 40;  // of five widgets

// A running scene, a loaded sheet and the file of a window with 200 widgets.
struct Window {
    Window() {
        PutSearchPathFirst(WritableFolder());
        SavePng(Image(64, 64, kWhite), WritableFolder() + "window.png");
        std::ofstream(WritableFolder() + "window.plist") << R"(<plist><dict><key>frames</key><dict><key>a.png</key>
            <dict><key>x</key><integer>0</integer><key>width</key><integer>64</integer>
                  <key>y</key><integer>0</integer><key>height</key><integer>64</integer></dict></dict></dict></plist>)";
        LoadSheet("window.plist");

        std::ofstream file(WritableFolder() + "window.json");
        file << R"({"size": [960, 640], "style": {"fontSize": 20, "outline": 1}, "children": [)";
        for (int row = 0; row < kRows; ++row) {
            file << R"({"kind": "panel", "frame": "a.png", "size": [240, 64], "tag": )" << row << R"(, "at": [)"
                 << row % 4 * 240 << ", " << row / 4 * 64 << R"(], "children": [
                {"tag": 1, "frame": "a.png", "anchor": "left", "scale": 0.8},
                {"tag": 2, "at": [110, 44], "color": [255, 228, 165], "text": "英雄 Hero )"
                 << row << R"("},
                {"tag": 3, "kind": "bar", "frame": "a.png", "size": [100, 12], "at": [110, 16], "percent": 40},
                {"tag": 4, "kind": "button", "frame": "a.png", "size": [64, 40], "anchor": "right", "title": "OK"}]},)";
        }
        file << "]}";
        ShowScene(scene);
        host.Frames();
    }

    // From the file's name to the end of the first frame that shows it.
    bool OpenAndClose() {
        Widget* root = scene->Add(LoadLayout("window.json"));
        host.Frames();
        const bool whole = root && root->ChildCount() == kRows && root->Child({0, 1})->Width() > 0;
        scene->RemoveChildren();
        return whole;
    }

    Headless host{TOLVARNE_ASSETS, TOLVARNE_ASSETS "/../bench_files", {960, 640}};
    const Ref<Scene> scene = create<Scene>();
};

// Goal: under 10 ms, also the first time, when neither the file nor the font nor any letter has been read.
void OpenWindowOf200Widgets(benchmark::State& state, bool firstTime) {
    Window window;
    window.OpenAndClose();
    for (auto _ : state) {
        if (firstTime) {
            ForgetLayouts();
            ForgetFonts();
        }
        if (!window.OpenAndClose()) state.SkipWithError("the window is not whole");
    }
}
BENCHMARK_CAPTURE(OpenWindowOf200Widgets, first, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenWindowOf200Widgets, again, false)->Unit(benchmark::kMillisecond);

}  // namespace
