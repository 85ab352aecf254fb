#include "qo_lib/pack.h"

#include <cstdint>
#include <cstring>

#include "qo_lib/log.h"

namespace qo_lib {
namespace {

// The entries follow the head: name length with the NUL (int16), name, size (int32), data. Numbers are little-endian,
// and every byte is substituted.
constexpr char kHead[] = {'q', 'o', 'f', '\0'};
constexpr size_t kMaxNameLength = 505;

template <class Number>
Number GetNumber(const char* bytes) {
    uint32_t value = 0;
    for (size_t i = 0; i < sizeof(Number); ++i) {
        value |= static_cast<uint32_t>(static_cast<unsigned char>(bytes[i])) << (8 * i);
    }
    return static_cast<Number>(value);
}

template <class Number>
void AppendNumber(std::string& bytes, Number value) {
    for (size_t i = 0; i < sizeof(Number); ++i) bytes += static_cast<char>(value >> (8 * i));
}

}  // namespace

bool CQoPackManager::OpenPack(const char* path) {
    Clear();
    size_t packSize = 0;
    m_bytes.reset(QoFile::StaticGetDefaultMgr().GetFileData(path, "rb", &packSize));
    if (!m_bytes) {
        qoLog().Info("can not open pack %s", path);
        return false;
    }
    if (packSize < sizeof(kHead) || std::memcmp(m_bytes.get(), kHead, sizeof(kHead)) != 0) {
        qoLog().Info("%s isnot a pack file", path);
        return false;
    }

    char* at = m_bytes.get() + sizeof(kHead);
    char* const end = m_bytes.get() + packSize;
    QoCharD(at, static_cast<size_t>(end - at));
    while (end - at >= static_cast<ptrdiff_t>(sizeof(int16_t))) {
        const int nameLength = GetNumber<int16_t>(at);
        at += sizeof(int16_t);
        if (nameLength <= 0) {
            qoLog().Error("pack sub file name error 1");
            return false;
        }
        if (nameLength > end - at) {
            qoLog().Error("pack sub file name error 2");
            return false;
        }
        char* const name = at;
        at += nameLength;
        at[-1] = '\0';

        if (end - at < static_cast<ptrdiff_t>(sizeof(int32_t))) {
            qoLog().Error("pack sub file '%s' size error 1", name);
            return false;
        }
        const int32_t size = GetNumber<int32_t>(at);
        at += sizeof(int32_t);
        if (size < 0 || size > end - at) {
            qoLog().Error("pack sub file '%s' size error 2", name);
            return false;
        }
        m_entries[name] = {at, static_cast<size_t>(size)};
        at += size;
    }
    return true;
}

void CQoPackManager::Clear() {
    m_entries.clear();
    m_bytes.reset();
}

char* CQoPackManager::GetFileData(const char* name, const char* /*mode*/, size_t* size) {
    if (!size) return nullptr;
    *size = 0;
    const auto found = m_entries.find(name);
    if (found == m_entries.end() || found->second.size == 0) return nullptr;

    const Entry& entry = found->second;
    char* copy = static_cast<char*>(std::malloc(entry.size));
    if (!copy) return nullptr;
    std::memcpy(copy, entry.data, entry.size);
    *size = entry.size;
    return copy;
}

bool CQoPackManager::MakePack(const char* path, const std::vector<std::string>& files) {
    QoFile& manager = QoFile::StaticGetDefaultMgr();
    std::string pack(kHead, sizeof(kHead));
    std::string content;
    for (const std::string& name : files) {
        if (name.size() > kMaxNameLength || !ReadWholeFile(manager, name.c_str(), content) ||
            content.size() > INT32_MAX) {
            qoLog().Error(" make pack GetFile %s error", name.c_str());
            continue;
        }
        AppendNumber(pack, static_cast<int16_t>(name.size() + 1));
        pack.append(name.c_str(), name.size() + 1);
        AppendNumber(pack, static_cast<int32_t>(content.size()));
        pack += content;
    }
    if (pack.size() == sizeof(kHead)) qoLog().Error("make pack temp pack error");
    QoCharE(pack.data() + sizeof(kHead), pack.size() - sizeof(kHead));
    return manager.WriteToFile(path, "wb", pack.data(), pack.size()) == pack.size();
}

char* CQoPackAndAnsiManager::GetFileData(const char* name, const char* mode, size_t* size) {
    char* bytes = m_plain.GetFileData(name, mode, size);
    return bytes ? bytes : m_pack.GetFileData(name, mode, size);
}

}  // namespace qo_lib
