#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "qo_lib/file.h"

namespace qo_lib {

// A resource pack: many files in one, read completely into memory and found by name.
//
// The names are keys and never become paths. A pack that is cut off or damaged keeps the files before
// the damage. Everything is read and written through the default file manager.
class CQoPackManager : public QoFile {
public:
    bool OpenPack(const char* path);
    void Clear();
    char* GetFileData(const char* name, const char* mode, size_t* size) override;

    // Skips a missing or empty file with a line in the log. False only when the pack can't be written.
    static bool MakePack(const char* path, const std::vector<std::string>& files);

private:
    struct Entry {
        const char* data;
        size_t size;
    };

    FileBytes m_bytes;
    std::unordered_map<std::string_view, Entry> m_entries;  // names and data lie in m_bytes
};

// Searches plain files first, so that an update can replace a packed one, and then the pack. Borrows both.
class CQoPackAndAnsiManager : public QoFile {
public:
    CQoPackAndAnsiManager(QoFile& pack, QoFile& plain) : m_pack(pack), m_plain(plain) {}
    char* GetFileData(const char* name, const char* mode, size_t* size) override;

private:
    QoFile& m_pack;
    QoFile& m_plain;
};

// The byte substitution that keeps a pack from being read as plain text. No secret depends on it.
void QoCharE(char* bytes, size_t length);
void QoCharD(char* bytes, size_t length);
void QoCharInit();  // prepares QoCharD, which also does this by itself

}  // namespace qo_lib
