/*
 * Starts and ends the game together with the foundation library below it. The run holds the pack,
 * the files and the client, and App() returns null while there is no client. The library can also
 * run alone, but not beside the game: InitApp ends that state before it starts the run.
 * CAppServices encloses all this, providing file access first and clearing up at the end.
 */
#include "client/boot/app_start.h"

#include <utility>

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/screen_fit.h"
#include "client/core/server_areas.h"
#include "client/stages/game/game_stage.h"
#include "client/update/restart.h"
#include "client/update/version_files.h"
#include "common/world/game_object.h"
#include "engine/services/files.h"
#include "engine/services/system_log.h"
#include "qo_lib/base.h"
#include "qo_lib/pack.h"

namespace {

// What lives from InitApp to ExitApp.
struct Run {
    // Members are destroyed in reverse order, so the files go before the pack they refer to.
    qo_lib::CQoPackManager pack;
    qo_lib::CQoPackAndAnsiManager files{pack, qo_lib::QoFile::StaticGetDefaultMgr()};
    std::unique_ptr<CGameClient> client;
};

std::unique_ptr<Run> g_run;

constexpr char kConfigWithoutClient[] =
    "+[base]\nname = \"game_client\"\n[net]\nversion = 1.0\n[log]\nfile = true\nprint = true\n";

std::function<void()> g_beforeLibraryEnd;  // set while the library runs alone

void ExitLibraryAlone() {
    if (!g_beforeLibraryEnd) return;
    // The callback is taken out before it is called, so a nested call returns at once. It runs
    // while the library is still up.
    std::exchange(g_beforeLibraryEnd, nullptr)();
    qo_lib::qoBaseExit();
}

}  // namespace

CGameClient* App() {
    return g_run ? g_run->client.get() : nullptr;
}

// The callback must not be empty, because its presence is the only sign that the library is
// running alone and has to be ended.
bool InitLibraryAlone(std::function<void()> beforeEnd) {
    ExitLibraryAlone();
    if (g_run || !qo_lib::qoBaseInit(kConfigWithoutClient)) return false;
    g_beforeLibraryEnd = std::move(beforeEnd);
    return true;
}

bool InitApp() {
    if (g_run) return false;
    ExitLibraryAlone();
    NoteClientVersion();
    ViewAutoScale();  // the screen may have another shape than at the last start
    g_run = std::make_unique<Run>();
    g_run->pack.OpenPack("clt.dat");  // the game can do without
    if (qo_lib::qoBaseInit("client_engine.ini", &g_run->files)) {
        // The client is stored before DoInit, so that code called from there can already reach it
        // through App().
        g_run->client = std::make_unique<CGameClient>();
        if (App()->DoInit()) return true;
    } else {
        engine::SystemLog("the foundation library does not start with client_engine.ini");
    }
    ExitApp();
    return false;
}

void ExitApp() {
    ExitLibraryAlone();
    if (!g_run) return;
    // Without a client the library didn't start either, so after such a failure there is only the
    // run itself to remove.
    if (CGameClient* client = App()) {
        if (client->Stages().IsIn(kGameStage)) CGameStageGame::UserQuitGame();
        client->DoExit();
        // The client must be destroyed while the library is still running.
        g_run->client.reset();
        qo_lib::qoBaseExit();
    }
    g_run.reset();
}

char* CClientAnsiFile::GetFileData(const char* name, const char* mode, size_t* size) {
    return QoFile::GetFileData(engine::FullPath(name).c_str(), mode, size);
}

std::string CClientAnsiFile::GetWritablePath() {
    return engine::WritableFolder();
}

std::string CClientAnsiFile::GetFullPathForName(const char* name) {
    return engine::FullPath(name);
}

CAppServices::CAppServices() {
    qo_lib::QoFile::StaticSetDefaultMgr(&m_files);
}

CAppServices::~CAppServices() {
    // The plugins end while the client still exists, and the default file manager is unset only
    // after the game has shut down.
    PluginsMgr()->ExitPlugins();
    ExitApp();
    SetPluginsMgr(nullptr);
    UnloadFonts();
    ForgetUpdateRestarts();
    ForgetFontSwitch();
    g_strIni.clear();
    ServerAreas() = {};
    qo_lib::QoFile::StaticSetDefaultMgr(nullptr);
}
