/*
 * Turns names into paths of existing files by trying a list of folders in order; reading, checking
 * and stamping files all go through that lookup. One mutex guards the list and the writable
 * folder. Lookups walk a copy of the list, so the lock isn't held while the disk is searched.
 */
#include "engine/services/files.h"

#include <sys/stat.h>

#include <algorithm>
#include <filesystem>
#include <mutex>

#include "engine/base/lasting.h"
#include "qo_lib/file.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

struct Folders {
    std::mutex mutex;
    std::vector<std::string> searched;
    std::string writable;
};

// Lets a folder and a name be joined by plain concatenation. An empty folder stays empty, as a
// slash would turn it into the root.
std::string WithSlash(std::string folder) {
    if (!folder.empty() && folder.back() != '/') folder += '/';
    return folder;
}

bool IsFile(const std::string& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}

}  // namespace

std::vector<std::string> SearchPaths() {
    const std::lock_guard lock(Lasting<Folders>().mutex);
    return Lasting<Folders>().searched;
}

void SetSearchPaths(std::vector<std::string> folders) {
    std::transform(folders.begin(), folders.end(), folders.begin(), WithSlash);
    const std::lock_guard lock(Lasting<Folders>().mutex);
    Lasting<Folders>().searched = std::move(folders);
}

void PutSearchPathFirst(const std::string& folder) {
    const std::lock_guard lock(Lasting<Folders>().mutex);
    std::vector<std::string>& searched = Lasting<Folders>().searched;
    // A folder already listed moves to the front instead of appearing twice. Both sides end in a
    // slash, so "a" also matches "a/".
    searched.erase(std::remove(searched.begin(), searched.end(), WithSlash(folder)), searched.end());
    searched.insert(searched.begin(), WithSlash(folder));
}

std::string FullPath(const std::string& name) {
    if (name.empty() || name.find('\0') != std::string::npos) return {};
    if (name.front() == '/') return IsFile(name) ? name : std::string();

    const std::filesystem::path plain = std::filesystem::path(name).lexically_normal();
    // After normalizing, ".." can only remain in front: "a/../b" becomes "b", but "a/../../b"
    // becomes "../b", which would leave the search folder.
    if (*plain.begin() == "..") return {};
    for (const std::string& folder : SearchPaths()) {
        if (std::string path = folder + plain.string(); IsFile(path)) return path;
    }
    return {};
}

bool FileExists(const std::string& name) {
    return !FullPath(name).empty();
}

std::optional<std::string> ReadFile(const std::string& name) {
    const std::string path = FullPath(name);
    if (path.empty()) return {};
    qo_lib::QoFile plainFiles;
    std::string content;
    std::error_code error;
    // An empty file counts as read even if ReadWholeFile reports failure. If the size can't be
    // determined, file_size doesn't return 0, and the result is nothing.
    if (!qo_lib::ReadWholeFile(plainFiles, path.c_str(), content) && std::filesystem::file_size(path, error) != 0) {
        return {};
    }
    return content;
}

std::string NameBeside(const std::string& file, const std::string& name) {
    // relative_path drops a leading slash, which would otherwise make the name replace the folder.
    // Beside "ui/menu.txt", "/a.png" gives "ui/a.png" and "../a.png" gives "a.png".
    return (std::filesystem::path(file).parent_path() / std::filesystem::path(name).relative_path())
        .lexically_normal()
        .string();
}

FileStamp StampOf(const std::string& name) {
    constexpr int64_t kNanosecondsPerSecond = 1'000'000'000;
    std::string path = FullPath(name);
    struct stat file;
    // A name that wasn't found gives an empty path, for which stat fails, so the stamp is the
    // default one.
    if (stat(path.c_str(), &file) != 0) return {};
    return {std::move(path), file.st_mtim.tv_sec * kNanosecondsPerSecond + file.st_mtim.tv_nsec, file.st_size};
}

std::string WritableFolder() {
    const std::lock_guard lock(Lasting<Folders>().mutex);
    return Lasting<Folders>().writable;
}

void OpenFiles(const std::string& assetFolder, const std::string& writableFolder) {
    std::error_code error;
    std::filesystem::create_directories(writableFolder, error);
    if (error) qo_lib::qoLog().Error("%s cannot be made: %s", writableFolder.c_str(), error.message().c_str());
    // Absolute paths, so that a path made from either isn't mistaken for a name and searched for again.
    SetSearchPaths({std::filesystem::absolute(assetFolder, error).string()});
    // Locked only now, because SetSearchPaths takes the same mutex, which one thread can't lock
    // twice.
    const std::lock_guard lock(Lasting<Folders>().mutex);
    Lasting<Folders>().writable = WithSlash(std::filesystem::absolute(writableFolder, error).string());
}

}  // namespace engine
