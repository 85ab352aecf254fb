#pragma once

#include <memory>
#include <set>
#include <string>
#include <type_traits>
#include <vector>

namespace qo_lib {

// One "key = value" line. Converting never fails: a text that isn't a number gives 0, and only "true", "TRUE", "True"
// and "1" are true.
class QoEntry {
public:
    QoEntry() = default;
    explicit QoEntry(std::string name) : key(std::move(name)) {}

    operator char() const;
    operator unsigned char() const;
    operator short() const;
    operator unsigned short() const;
    operator int() const;
    operator unsigned int() const;
    operator float() const;
    operator bool() const;
    operator const char*() const { return value.c_str(); }

    std::string key;
    std::string value;
};

// The look-ups of a document that found nothing. Each is logged once.
class QoIniMisses {
public:
    explicit QoIniMisses(std::string file) : m_file(std::move(file)) {}

    void TellSection(const std::string& name);
    void TellKey(const std::string& section, const std::string& key);

private:
    void Tell(const std::string& what);

    std::string m_file;
    std::set<std::string> m_told;
};

// A named list of entries in the order in which they first appeared.
class QoSection {
public:
    explicit QoSection(std::string title = {}) : name(std::move(title)) {}

    const QoEntry& operator[](const char* key) const;  // an empty entry when there is none
    QoEntry* FindEntry(const char* key);
    const QoEntry* FindEntry(const char* key) const;
    QoEntry& GetOrCreateEntry(const char* key);
    void DelEntry(const char* key);

    // Only one loop at a time: the section holds the cursor.
    const QoEntry* FirstEntry() const;
    const QoEntry* NextEntry() const;

    std::string name;

private:
    std::vector<std::unique_ptr<QoEntry>> m_entries;
    mutable size_t m_cursor = 0;
    std::shared_ptr<QoIniMisses> m_misses;

    friend class QoIni;
};

// A configuration document: sections with entries, read from a file or from a text that begins with "+".
//
// Reading is tolerant, and existing files rely on its rules: any line with a "[" is a section line, a
// ";" ends every line, even inside quotes, and quotes are dropped. Loading a second file merges both: later
// values replace earlier ones, which keep their position. A failed search leaves its reason in GetError.
class QoIni {
public:
    bool LoadFile(const char* path, bool clear = true);
    bool Merge(const char* path) { return LoadFile(path, false); }
    bool SaveAs(const char* path) const;
    // From now on the log names every entry that [] and GetEntry do not find. For a file that must be complete.
    void LogMisses(const char* file);

    bool GetEntry(const char* section, const char* key, std::string* value) const;
    // Any number type or bool. A missing entry gives 0 or false.
    template <class T>
    bool GetEntry(const char* section, const char* key, T* value) const;
    const char* GetEntry(const char* section, const char* key) const;  // valid until the next such call

    const QoSection& operator[](const char* section) const;  // an empty section when there is none
    QoSection* FindSection(const char* section);
    const QoSection* FindSection(const char* section) const;
    const QoEntry* GetItem(const char* section, const char* key) const;
    const std::vector<std::unique_ptr<QoSection>>& Sections() const { return m_sections; }

    QoEntry& GetOrCreateEntry(const char* section, const char* key);
    void SetEntry(const char* section, const char* key, const char* value);
    void SetEntry(const char* section, const char* key, const std::string& value) {
        SetEntry(section, key, value.c_str());
    }
    void SetEntry(const char* section, const char* key, bool value);
    void SetEntry(const char* section, const char* key, float value);
    template <class Number, class = std::enable_if_t<std::is_arithmetic_v<Number>>>
    void SetEntry(const char* section, const char* key, Number value) {
        SetEntry(section, key, std::to_string(+value));
    }
    void DelEntry(const char* section, const char* key);
    void DelSection(const char* section);
    void Clear();

    const char* GetError() const { return m_error.c_str(); }

private:
    void ParseLine(const std::string& line, QoSection*& current);
    QoSection& GetOrCreateSection(const char* section);

    mutable std::string m_error;
    std::shared_ptr<QoIniMisses> m_misses;
    std::vector<std::unique_ptr<QoSection>> m_sections;
};

template <class T>
bool QoIni::GetEntry(const char* section, const char* key, T* value) const {
    if (!value) return false;
    const QoEntry* entry = GetItem(section, key);
    *value = entry ? static_cast<T>(*entry) : T();
    return entry != nullptr;
}

}  // namespace qo_lib
