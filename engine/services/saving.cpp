#include "engine/services/saving.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>

#include "qo_lib/log.h"

namespace engine {
namespace {

bool WriteToDisk(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) content.remove_prefix(static_cast<size_t>(written));
    }
    return fsync(file) == 0;
}

// A new name is only safe on the disk once its folder has been written.
void SyncFolderOf(const std::string& path) {
    const int folder = open(std::filesystem::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

bool HasName(int file, const std::string& name) {
    struct stat opened {};
    struct stat named {};
    return fstat(file, &opened) == 0 && lstat(name.c_str(), &named) == 0 && opened.st_dev == named.st_dev &&
           opened.st_ino == named.st_ino;
}

// Empty, and locked until it is closed: another game with the same data may save the same file at this moment. When it
// has done so, the draft that we have waited for has become its file, and we need a new one.
int OpenDraft(const std::string& name) {
    constexpr int kMostTries = 1000;  // on some storage a file has another number each time
    for (int tries = 1;; ++tries) {
        const int file = open(name.c_str(), O_WRONLY | O_CREAT | O_NOFOLLOW | O_CLOEXEC, S_IRUSR | S_IWUSR);
        if (file < 0) return file;
        while (flock(file, LOCK_EX) != 0 && errno == EINTR) {
        }
        const bool isOurs = HasName(file, name) || tries == kMostTries;
        if (isOurs && ftruncate(file, 0) == 0) return file;  // a crash may have left half a draft
        close(file);
        if (isOurs) return -1;
    }
}

}  // namespace

bool SaveFile(const std::string& path, std::string_view content) {
    const std::string draft = path + ".new";
    const int file = OpenDraft(draft);
    const bool saved = file >= 0 && WriteToDisk(file, content) && std::rename(draft.c_str(), path.c_str()) == 0;
    if (saved) {
        SyncFolderOf(path);
    } else {
        qo_lib::qoLog().Error("%s cannot be saved: %s", path.c_str(), std::strerror(errno));
        if (file >= 0) unlink(draft.c_str());
    }
    if (file >= 0) close(file);
    return saved;
}

bool SetDamagedFileAside(const std::string& path) {
    std::error_code error;
    std::string aside;
    for (int number = 1; aside.empty() || std::filesystem::exists(aside, error); ++number) {
        aside = path + ".damaged" + std::to_string(number);
    }
    std::filesystem::rename(path, aside, error);
    if (error) {
        qo_lib::qoLog().Error("%s is damaged and cannot be moved: %s", path.c_str(), error.message().c_str());
    } else {
        qo_lib::qoLog().Error("%s is damaged; it is kept as %s", path.c_str(), aside.c_str());
    }
    return !error;
}

}  // namespace engine
