/*
 * Brings a package's files into the update folder through two folders whose names are the whole
 * state, so nothing has to be remembered between runs of the process. BeginStaging makes the
 * first, the caller fills it, and CommitStaging adds the version, syncs the tree and renames it to
 * the second. FinishStagedUpdate moves the contents to their places and clears up; it runs right
 * after the commit and again at the next start, where it continues an interrupted move.
 */
#include "client/update/staging.h"

#include <fcntl.h>
#include <fnmatch.h>
#include <unistd.h>

#include <algorithm>
#include <optional>
#include <vector>

#include "client/data/file_names.h"
#include "client/update/output_file.h"
#include "client/update/version_files.h"
#include "engine/services/system_log.h"

namespace fs = std::filesystem;

namespace {

constexpr char kUnpacking[] = ".unpacking";
constexpr char kUnpacked[] = ".unpacked";
constexpr char kPackages[] = "lw*.zip";
// File systems commonly limit a name to 255 bytes. With "lw" and ".zip" the longest name here has
// 206.
constexpr size_t kLongestVersionInName = 200;

fs::path InUpdateFolder(const std::string& name) {
    return fs::path(GetUpdatePath()) / name;
}

// A phone's storage may not distinguish upper and lower case.
bool Matches(const std::string& name, const std::string& pattern) {
    return fnmatch(pattern.c_str(), name.c_str(), FNM_CASEFOLD) == 0;
}

bool IsFolder(const fs::path& path) {  // and no link to one
    std::error_code error;
    return fs::is_directory(fs::symlink_status(path, error));
}

// The whole list is read before the caller moves anything, because changing a folder during the
// iteration may skip entries. An error ends the loop like the last entry does, so it is checked
// afterwards: no value means a failure, an empty list an empty folder.
std::optional<std::vector<fs::path>> ListFolder(const fs::path& folder) {
    std::vector<fs::path> paths;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; entry != end; entry.increment(error)) {
        paths.push_back(entry->path());
    }
    if (error) return {};
    return paths;
}

bool Sync(const fs::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    const bool synced = fsync(file) == 0 || errno == EINVAL;  // some file systems know no such thing
    close(file);
    return synced;
}

// Contents are synced before the folder that names them, and the first failure ends the walk.
bool SyncTree(const fs::path& path) {
    if (!IsFolder(path)) return Sync(path);
    const auto below = ListFolder(path);
    return below && std::all_of(below->begin(), below->end(), SyncTree) && Sync(path);
}

// Folders are merged. Anything else in the way is replaced, so a link in the update folder is never followed.
bool Move(const fs::path& from, const fs::path& to) {
    std::error_code error;
    // A missing target counts as no folder. A new folder is therefore renamed as a whole below,
    // while a folder that meets a folder is merged entry by entry.
    if (IsFolder(from) != IsFolder(to)) fs::remove_all(to, error);
    if (IsFolder(to)) {
        const auto below = ListFolder(from);
        const auto move = [&to](const fs::path& path) { return Move(path, to / path.filename()); };
        return below && std::all_of(below->begin(), below->end(), move) && Sync(to);
    }
    fs::rename(from, to, error);
    if (error) engine::SystemLog("can not move %s: %s", to.c_str(), error.message().c_str());
    return !error;
}

// This can be repeated after an interruption: what has been moved is no longer listed, and
// half-merged folders are merged further.
bool MoveUnpacked() {
    auto paths = ListFolder(InUpdateFolder(kUnpacked));
    if (!paths) return false;
    // The version comes last, so that it never names more than is in place.
    std::partition(paths->begin(), paths->end(),
                   [](const fs::path& path) { return path.filename() != kSubVersionFile; });
    const auto move = [](const fs::path& path) { return Move(path, InUpdateFolder(path.filename())); };
    return std::all_of(paths->begin(), paths->end(), move) && Sync(GetUpdatePath());
}

void Remove(const fs::path& path) {
    std::error_code ignored;  // it only takes room, and the next start tries again
    fs::remove_all(path, ignored);
}

}  // namespace

fs::path PackagePath(const std::string& version) {
    // For example, "1.2/../3" becomes "lw1.2_.._3.zip", which cannot lead out of the folder and
    // still matches kPackages for the clean-up.
    std::string name = version.substr(0, kLongestVersionInName);
    const auto isOdd = [](unsigned char c) { return c > 127 || !(std::isalnum(c) || c == '.' || c == '-'); };
    std::replace_if(name.begin(), name.end(), isOdd, '_');
    return InUpdateFolder("lw" + name + ".zip");
}

bool IsUpdatersOwnName(std::string_view name) {
    // With any ending, for a version file is saved through a draft beside it.
    const std::string patterns[] = {kUnpacking, kUnpacked, kPackages, std::string(kBaseVersionFile) + '*',
                                    std::string(kSubVersionFile) + '*'};
    return std::any_of(std::begin(patterns), std::end(patterns),
                       [name](const std::string& pattern) { return Matches(std::string(name), pattern); });
}

fs::path BeginStaging() {
    DropStaging();
    std::error_code error;
    // create_directory also answers false for a folder that exists, so leftovers that could not be
    // deleted give an empty path instead of mixing with the new files.
    return fs::create_directory(InUpdateFolder(kUnpacking), error) ? InUpdateFolder(kUnpacking) : fs::path();
}

void DropStaging() {
    Remove(InUpdateFolder(kUnpacking));
}

bool CommitStaging(const std::string& version) {
    const fs::path staged = InUpdateFolder(kUnpacking);
    COutputFile record(staged / kSubVersionFile);
    // The record must be closed before the sync, so that the version is on the disk with the files
    // it stands for.
    const bool onDisk = record.Write(version) && record.Close() && SyncTree(staged);
    if (!onDisk || std::rename(staged.c_str(), InUpdateFolder(kUnpacked).c_str()) != 0) {
        DropStaging();
        return false;
    }
    // The new name should reach the disk before any file is moved. Otherwise a power cut could
    // bring back the old name with some files gone, and the next start would drop the rest.
    Sync(GetUpdatePath());
    return FinishStagedUpdate();
}

bool IsUpdateMoving() {
    return IsFolder(InUpdateFolder(kUnpacked));
}

bool FinishStagedUpdate() {
    if (IsUpdateMoving() && !MoveUnpacked()) {
        WipeUpdateFolder();
        return false;
    }
    // After a merge the emptied source folders are still in here.
    Remove(InUpdateFolder(kUnpacked));
    DropStaging();
    for (const fs::path& path : ListFolder(GetUpdatePath()).value_or(std::vector<fs::path>())) {
        if (Matches(path.filename(), kPackages)) Remove(path);
    }
    return true;
}
