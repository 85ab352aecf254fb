#pragma once

#include <cstdlib>
#include <memory>
#include <string>

namespace qo_lib {

// The file access of the library and of all loaders. This base class works on plain files.
//
// The application installs its own manager at start-up (search paths, resource pack) by passing it to
// qoBaseInit. Everybody else calls qoFile(). Managers are borrowed, never owned.
class QoFile {
public:
    virtual ~QoFile() = default;

    // Returns the number of bytes written, 0 when the file can't be opened or the disk is full. Modes are those of
    // fopen.
    virtual size_t WriteToFile(const char* path, const char* mode, const void* bytes, size_t length);
    // The whole file, to be freed with free(). Null and size 0 for a missing or empty one.
    virtual char* GetFileData(const char* path, const char* mode, size_t* size);
    virtual std::string GetWritablePath() { return {}; }
    virtual std::string GetFullPathForName(const char* name) { return name; }
    virtual int DeleteFile(const char* path);
    virtual int MakeDirectory(const char* path);  // with its parent folders; returns 0 or -1

    static QoFile& StaticGetDefaultMgr();
    static void StaticSetDefaultMgr(QoFile* manager);  // null means plain files again
};

// The current manager: the one passed to qoBaseInit, otherwise the default one.
QoFile& qoFile();

// Owns the result of GetFileData.
struct FreeBytes {
    void operator()(char* bytes) const { std::free(bytes); }
};
using FileBytes = std::unique_ptr<char, FreeBytes>;

void SkipByteOrderMark(std::string& text);  // which spreadsheets and some editors put before a text

// A whole text or binary file in a string; false for a missing or empty one. A text ("rt") comes without such a mark.
bool ReadWholeFile(QoFile& files, const char* path, std::string& content, const char* mode = "rb");

}  // namespace qo_lib
