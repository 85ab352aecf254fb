/*
 * Starts the client on a headless host and gives the benchmarks an empty scene. Host, services,
 * sheet list and scene exist before the constructor's body starts the client, and they go in the
 * reverse order, so the host outlives the others.
 */
#pragma once

#include <fstream>
#include <vector>

#include "client/boot/app_start.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/ui/framework/ui_constants.h"
#include "engine/host/headless.h"
#include "engine/pictures/sheets.h"
#include "engine/services/files.h"
#include "engine/tree/scene.h"

// A started client that shows an empty scene, on which a window can be measured.
struct Phone {
    static constexpr char kFolder[] = TOLVARNE_ASSETS "/../phone_bench_files";

    Phone() {
        std::ofstream(engine::WritableFolder() + "client_engine.ini") << "[net]\n";  // silent
        engine::PutSearchPathFirst(kFolder);
        g_bOpenPlugins = false;
        started = InitApp();
        for (const char* sheet :
             {kCommonSheet, "res/plist/rims.plist", "res/plist/items.plist", "res/plist/heads.plist"}) {
            sheets.emplace_back(sheet);
        }
        ShowScene(scene);
    }

    engine::Headless host{TOLVARNE_ASSETS, kFolder, {960, 640}};
    const CAppServices services;
    std::vector<engine::SheetHold> sheets;
    const engine::Ref<engine::Scene> scene = engine::create<engine::Scene>();
    // What InitApp returned. A constructor has no result of its own, so each benchmark asks this
    // before it uses the client.
    bool started = false;
};
