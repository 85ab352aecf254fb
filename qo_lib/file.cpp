/*
 * Reads, writes and deletes files and creates folders through the C library and POSIX, and reports
 * failures as return values. One manager serves as the default, and it can be replaced.
 * GetFileData allocates the buffer that ReadWholeFile takes over and copies into a string, without
 * the byte order mark in text mode.
 */
#include "qo_lib/file.h"

#include <sys/stat.h>

#include <cstdio>
#include <cstring>
#include <string_view>

namespace qo_lib {
namespace {

constexpr size_t kMaxPathLength = 1023;

QoFile* g_defaultManager = nullptr;

struct CloseFile {
    void operator()(FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<FILE, CloseFile>;

bool IsDirectory(const char* path) {
    struct stat state {};
    return stat(path, &state) == 0 && S_ISDIR(state.st_mode);
}

}  // namespace

QoFile& QoFile::StaticGetDefaultMgr() {
    static QoFile plainFiles;
    return g_defaultManager ? *g_defaultManager : plainFiles;
}

// The manager is borrowed. Null brings the plain one back.
void QoFile::StaticSetDefaultMgr(QoFile* manager) {
    g_defaultManager = manager;
}

size_t QoFile::WriteToFile(const char* path, const char* mode, const void* bytes, size_t length) {
    const File file(std::fopen(path, mode));
    // With length 0 the file is still opened, so mode "w" creates or empties it, but the result is
    // 0 as after a failure.
    if (!file || length == 0) return 0;
    const size_t written = std::fwrite(bytes, 1, length, file.get());
    // A write error may show only when the buffer is flushed, such as on a full disk.
    return std::fflush(file.get()) == 0 ? written : 0;
}

char* QoFile::GetFileData(const char* path, const char* mode, size_t* size) {
    if (!size) return nullptr;
    *size = 0;
    const File file(IsDirectory(path) ? nullptr : std::fopen(path, mode));
    if (!file || std::fseek(file.get(), 0, SEEK_END) != 0) return nullptr;
    const long length = std::ftell(file.get());
    // An empty file gives null, just as a missing one.
    if (length <= 0) return nullptr;
    std::rewind(file.get());

    FileBytes bytes(static_cast<char*>(std::malloc(static_cast<size_t>(length))));
    if (!bytes) return nullptr;
    *size = std::fread(bytes.get(), 1, static_cast<size_t>(length), file.get());
    return *size > 0 ? bytes.release() : nullptr;
}

int QoFile::DeleteFile(const char* path) {
    return std::remove(path);
}

int QoFile::MakeDirectory(const char* path) {
    std::string folder = path;
    if (folder.empty()) return 0;
    if (folder.size() > kMaxPathLength) return -1;
    if (folder.back() != '/' && folder.back() != '\\') folder += '/';

    // Creates the parents first: "/a/b/" is cut at each separator, giving "/a" and then "/a/b".
    // Starting at 1 skips the root.
    for (size_t i = 1; i < folder.size(); ++i) {
        if (folder[i] != '/' && folder[i] != '\\') continue;
        folder[i] = '\0';
        // The second check accepts a folder that something else created after the first one.
        if (!IsDirectory(folder.c_str()) && mkdir(folder.c_str(), 0755) != 0 && !IsDirectory(folder.c_str())) return -1;
        folder[i] = '/';
    }
    return 0;
}

void SkipByteOrderMark(std::string& text) {
    constexpr std::string_view kMark = "\xEF\xBB\xBF";
    if (text.compare(0, kMark.size(), kMark) == 0) text.erase(0, kMark.size());
}

bool ReadWholeFile(QoFile& files, const char* path, std::string& content, const char* mode) {
    size_t size = 0;
    const FileBytes bytes(files.GetFileData(path, mode, &size));
    if (!bytes || size == 0) return false;
    content.assign(bytes.get(), size);
    if (std::strchr(mode, 't')) SkipByteOrderMark(content);
    return true;
}

}  // namespace qo_lib
