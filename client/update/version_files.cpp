#include "client/update/version_files.h"

#include <filesystem>

#include "client/core/plugins.h"
#include "client/data/file_names.h"
#include "client/update/staging.h"
#include "common/data/script_config.h"
#include "engine/services/files.h"
#include "engine/services/saving.h"
#include "engine/services/system_log.h"

namespace fs = std::filesystem;

namespace {

constexpr char kChannelShowingAppVersion[] = "500001";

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
    FinishStagedUpdate();
    engine::PutSearchPathFirst(GetUpdatePath());
}

bool MatchUpdateFolderToApp() {
    if (BelongsToApp()) return false;
    const std::string baseFile = PathOf(kBaseVersionFile);
    const bool hadBaseFile = engine::FileExists(baseFile);
    if (hadBaseFile) engine::SystemLog("have baseVerFile: %s", baseFile.c_str());

    std::error_code error;
    const bool hadFiles = !fs::is_empty(GetUpdatePath(), error) && !error;
    const bool wiped = WipeUpdateFolder();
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

std::string GetVersionText(const std::string& caption) {
    const std::string version = PluginsMgr()->GetChannelId() == kChannelShowingAppVersion ? "" : GetLocalSubVersion();
    return caption + (version.empty() ? CGsCfg::defaultversion : version);
}
