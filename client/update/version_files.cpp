#include "client/update/version_files.h"

#include <chrono>
#include <filesystem>
#include <thread>

#include "client/core/plugins.h"
#include "client/data/file_names.h"
#include "client/update/staging.h"
#include "client/update/update_lock.h"
#include "common/data/script_config.h"
#include "engine/services/files.h"
#include "engine/services/saving.h"
#include "engine/services/system_log.h"

namespace fs = std::filesystem;

namespace {

constexpr char kChannelShowingAppVersion[] = "500001";

std::string g_clientVersion;

std::string PathOf(const char* versionFile) {
    return GetUpdatePath() + '/' + versionFile;
}

bool BelongsToApp() {
    const std::string base = engine::ReadFile(PathOf(kBaseVersionFile)).value_or("");
    return !base.empty() && base == CGsCfg::defaultversion;
}

void MakeFolder() {
    std::error_code ignored;  // the first attempt to write into it will show that
    fs::create_directories(GetUpdatePath(), ignored);
}

}  // namespace

void OpenUpdateFolder() {
    MakeFolder();
    // Another game may be downloading for minutes, but the files that it is moving are those that we read next.
    CUpdateLock lock;
    bool isOurs = lock.Take();
    for (; !isOurs && IsUpdateMoving(); isOurs = lock.Take()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    if (isOurs) FinishStagedUpdate();
    engine::PutSearchPathFirst(GetUpdatePath());
}

bool MatchUpdateFolderToApp() {
    if (BelongsToApp()) return false;
    const std::string baseFile = PathOf(kBaseVersionFile);
    const bool hadBaseFile = engine::FileExists(baseFile);
    if (hadBaseFile) engine::SystemLog("have baseVerFile: %s", baseFile.c_str());

    std::error_code error;
    const bool hadFiles = !fs::is_empty(GetUpdatePath(), error) && !error;
    CUpdateLock lock;
    const bool wiped = lock.Take() && WipeUpdateFolder();
    if (hadBaseFile) engine::SystemLog(wiped ? "baseVerFile is gone!" : "baseVerFile still exists !!!!!!!!!!!!!!");
    // Files that couldn't be removed must not be taken for this version's, and must not make the caller restart
    // forever.
    return wiped && CheckAndCreateUpdatePath() && hadFiles;
}

bool CheckAndCreateUpdatePath() {
    MakeFolder();
    const std::string file = PathOf(kBaseVersionFile);
    const bool written = BelongsToApp() || engine::SaveFile(file, CGsCfg::defaultversion);
    engine::SystemLog(written ? "baseVerFile create ok %s" : "baseVerFile create error %s", file.c_str());
    return written;
}

// The version files go first: a wipe that is cut short then leaves a folder that the next start wipes again.
bool WipeUpdateFolder() {
    std::error_code error;
    for (const char* file : {kBaseVersionFile, kSubVersionFile}) fs::remove(PathOf(file), error);
    fs::remove_all(GetUpdatePath(), error);
    MakeFolder();
    return !error;
}

std::string GetLocalSubVersion() {
    return engine::ReadFile(PathOf(kSubVersionFile)).value_or("");
}

bool SetLocalSubVersion(const std::string& version) {
    return !BeginStaging().empty() && CommitStaging(version);
}

void NoteClientVersion() {
    g_clientVersion = GetLocalSubVersion();
}

bool IsClientOfLocalSubVersion() {
    return g_clientVersion == GetLocalSubVersion();
}

std::string GetVersionText(const std::string& caption) {
    const std::string version = PluginsMgr()->GetChannelId() == kChannelShowingAppVersion ? "" : GetLocalSubVersion();
    return caption + (version.empty() ? CGsCfg::defaultversion : version);
}
