/*
 * Reads whole files, lists a folder by extension and replaces a file in one step. A replacement
 * goes into a draft beside the target, is flushed to the disk and only then renamed over it, so a
 * failure before the rename leaves the old content in place.
 */
#include "localserver/store/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <fstream>

#include "qo_lib/log.h"

namespace localserver {
namespace {

constexpr uintmax_t kLargestFile = 1 << 30;

bool WriteAll(int file, std::string_view content) {
    while (!content.empty()) {
        // One call may take fewer bytes than it was given, so the loop goes on with the rest.
        const ssize_t written = write(file, content.data(), content.size());
        if (written <= 0) return false;
        content.remove_prefix(static_cast<size_t>(written));
    }
    return fsync(file) == 0;
}

}  // namespace

std::optional<std::string> ReadFile(const Path& path) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    if (error || size > kLargestFile) return std::nullopt;
    std::string content(size, '\0');
    std::ifstream file(path, std::ios::binary);
    // Reading less than the measured size fails the stream, so a file that shrank in between gives
    // none.
    if (!file.read(content.data(), static_cast<std::streamsize>(size))) return std::nullopt;
    return content;
}

std::vector<Path> ListFiles(const Path& folder, const char* extension) {
    std::vector<Path> files;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; entry != end; entry.increment(error)) {
        if (entry->path().extension() == extension) files.push_back(entry->path());
    }
    std::sort(files.begin(), files.end(),
              [](const Path& a, const Path& b) { return strverscmp(a.stem().c_str(), b.stem().c_str()) < 0; });
    return files;
}

bool ReplaceFile(const Path& path, std::string_view content) {
    const std::string draft = path.string() + ".new";
    const int file = open(draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file >= 0) {
        const bool written = WriteAll(file, content);
        // The descriptor is closed first, whether or not the writing went well, and a failed close
        // also prevents the rename.
        if (close(file) == 0 && written && rename(draft.c_str(), path.c_str()) == 0) return true;
        unlink(draft.c_str());
    }
    qo_lib::qoLog().Error("cannot write %s", path.c_str());
    return false;
}

}  // namespace localserver
