/*
 * Starts the client from the newest files on disk, dropping what the engine holds of the old ones
 * first. If that fails with downloaded resources, they are wiped and the start is tried once more.
 * A count of restarts in a row tells the updater when to stop.
 */
#include "client/update/restart.h"

#include "client/boot/app_start.h"
#include "client/boot/launcher.h"
#include "client/core/fonts.h"
#include "client/data/file_names.h"
#include "client/update/update_lock.h"
#include "client/update/version_files.h"
#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/pictures/animations.h"
#include "engine/pictures/sheets.h"
#include "engine/services/files.h"
#include "engine/services/system_log.h"
#include "engine/text/font.h"
#include "engine/tree/scene.h"

namespace {

constexpr int kMostRestartsInARow = 3;

int g_restartsInARow = 0;

// Textures, layouts and newly held sheets notice by themselves that a file has changed.
bool ReadAnewAndInit() {
    engine::UnloadAnimations();
    engine::UnloadArmatures();
    engine::ForgetSkeletons();
    engine::ForgetFonts();
    engine::ReloadSheets();
    LoadFonts();
    LoadLastingSheets();  // the font table may name others now
    return InitApp();
}

}  // namespace

bool InitAppFromNewestFiles() {
    if (ReadAnewAndInit()) return true;
    if (GetLocalSubVersion().empty()) return false;
    engine::SystemLog("the client does not start with resource version %s", GetLocalSubVersion().c_str());
    // Puts the count at its limit at once, so that AreUpdatesInVain is true until
    // ForgetUpdateRestarts is called.
    g_restartsInARow = kMostRestartsInARow;
    // Without the lock nothing is wiped, and the second attempt reads the same files.
    if (CUpdateLock lock; lock.Take() && WipeUpdateFolder()) CheckAndCreateUpdatePath();
    return ReadAnewAndInit();
}

void RestartAfterUpdate() {
    engine::SystemLog("downLoad success");
    ++g_restartsInARow;
    // The client must end before its files are read anew.
    ExitApp();
    engine::PutSearchPathFirst(GetUpdatePath());
    if (!InitAppFromNewestFiles()) engine::ShowScene(HelloWorld::createScene());
    engine::SystemLog("downLoad success 2");
}

bool AreUpdatesInVain() {
    return g_restartsInARow >= kMostRestartsInARow;
}

void ForgetUpdateRestarts() {
    g_restartsInARow = 0;
}
