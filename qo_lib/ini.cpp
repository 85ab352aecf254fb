#include "qo_lib/ini.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <utility>

#include "qo_lib/file.h"
#include "qo_lib/log.h"
#include "qo_lib/util.h"

namespace qo_lib {
namespace {

constexpr size_t kMaxLineLength = 1023;

template <class Item>
auto FindIn(const std::vector<std::unique_ptr<Item>>& items, const char* name, std::string Item::*member) {
    return std::find_if(items.begin(), items.end(), [&](const auto& item) { return (*item).*member == name; });
}

}  // namespace

QoEntry::operator char() const {
    return static_cast<char>(std::atoi(value.c_str()));
}
QoEntry::operator unsigned char() const {
    return static_cast<unsigned char>(std::atoi(value.c_str()));
}
QoEntry::operator short() const {
    return static_cast<short>(std::atoi(value.c_str()));
}
QoEntry::operator unsigned short() const {
    return static_cast<unsigned short>(std::atoi(value.c_str()));
}
QoEntry::operator int() const {
    return std::atoi(value.c_str());
}
QoEntry::operator unsigned int() const {
    return static_cast<unsigned int>(std::strtoul(value.c_str(), nullptr, 10));
}
QoEntry::operator float() const {
    return static_cast<float>(std::strtod(value.c_str(), nullptr));
}
QoEntry::operator bool() const {
    return value == "true" || value == "TRUE" || value == "True" || value == "1";
}

void QoIniMisses::TellSection(const std::string& name) {
    Tell("section [" + name + "]");
}

void QoIniMisses::TellKey(const std::string& section, const std::string& key) {
    Tell("\"" + key + "\" in [" + section + "]");
}

void QoIniMisses::Tell(const std::string& what) {
    if (m_told.insert(what).second) qoLog().Error("%s: there is no %s", m_file.c_str(), what.c_str());
}

const QoEntry* QoSection::FindEntry(const char* key) const {
    const auto found = FindIn(m_entries, key, &QoEntry::key);
    return found == m_entries.end() ? nullptr : found->get();
}

QoEntry* QoSection::FindEntry(const char* key) {
    return const_cast<QoEntry*>(std::as_const(*this).FindEntry(key));
}

const QoEntry& QoSection::operator[](const char* key) const {
    static const QoEntry none;
    const QoEntry* entry = FindEntry(key);
    if (!entry && m_misses) m_misses->TellKey(name, key);
    return entry ? *entry : none;
}

QoEntry& QoSection::GetOrCreateEntry(const char* key) {
    if (QoEntry* entry = FindEntry(key)) return *entry;
    m_entries.push_back(std::make_unique<QoEntry>(key));
    return *m_entries.back();
}

void QoSection::DelEntry(const char* key) {
    const auto found = FindIn(m_entries, key, &QoEntry::key);
    if (found != m_entries.end()) m_entries.erase(found);
}

const QoEntry* QoSection::FirstEntry() const {
    m_cursor = 0;
    return NextEntry();
}

const QoEntry* QoSection::NextEntry() const {
    return m_cursor < m_entries.size() ? m_entries[m_cursor++].get() : nullptr;
}

bool QoIni::LoadFile(const char* path, bool clear) {
    if (clear) Clear();

    std::string source;
    if (path[0] == '+') {
        source = path + 1;
        SkipByteOrderMark(source);
    } else {
        ReadWholeFile(qoFile(), path, source, "rt");
    }
    if (source.empty()) {
        m_error = std::string("Can not open file:") + path;
        return false;
    }

    COnlyForQoRead lines(source.data(), source.size());
    char line[kMaxLineLength + 1] = {};
    QoSection* current = nullptr;
    while (lines.GetLine(line, kMaxLineLength)) {
        GetZero(line);
        line[std::strcspn(line, ";")] = '\0';
        ParseLine(line, current);
    }
    return true;
}

void QoIni::ParseLine(const std::string& line, QoSection*& current) {
    const size_t open = line.find('[');
    if (open != std::string::npos) {
        const size_t close = line.find(']');
        if (close != std::string::npos && close > open + 1) {
            current = &GetOrCreateSection(line.substr(open + 1, close - open - 1).c_str());
        }
        return;
    }
    if (!current) return;

    const size_t equals = line.find('=');
    std::string key = line.substr(0, equals);
    std::string value = equals == std::string::npos ? line : line.substr(equals + 1);
    GetAllZero(key);
    GetAllZero(value);
    if (key.empty()) return;
    value.erase(std::remove(value.begin(), value.end(), '"'), value.end());
    current->GetOrCreateEntry(key.c_str()).value = value;
}

void QoIni::LogMisses(const char* file) {
    m_misses = std::make_shared<QoIniMisses>(file);
    for (const auto& section : m_sections) section->m_misses = m_misses;
}

bool QoIni::SaveAs(const char* path) const {
    FILE* file = std::fopen(path, "wb");
    if (!file) {
        m_error = std::string("Can not open file:") + path;
        return false;
    }
    for (const auto& section : m_sections) {
        std::fprintf(file, "[%s]\r\n", section->name.c_str());
        for (const auto& entry : section->m_entries) {
            std::fprintf(file, "%s = \"%s\"\r\n", entry->key.c_str(), entry->value.c_str());
        }
    }
    const bool isWhole = std::ferror(file) == 0;
    if (std::fclose(file) == 0 && isWhole) return true;
    m_error = std::string("Can not write file:") + path;
    return false;
}

const QoSection* QoIni::FindSection(const char* section) const {
    const auto found = FindIn(m_sections, section, &QoSection::name);
    return found == m_sections.end() ? nullptr : found->get();
}

QoSection* QoIni::FindSection(const char* section) {
    return const_cast<QoSection*>(std::as_const(*this).FindSection(section));
}

const QoSection& QoIni::operator[](const char* section) const {
    static const QoSection none;
    const QoSection* found = FindSection(section);
    if (!found && m_misses) m_misses->TellSection(section);
    return found ? *found : none;
}

const QoEntry* QoIni::GetItem(const char* section, const char* key) const {
    const QoSection* found = FindSection(section);
    if (!found) {
        m_error = std::string("Can not find the Section:") + section;
        if (m_misses) m_misses->TellSection(section);
        return nullptr;
    }
    const QoEntry* entry = found->FindEntry(key);
    if (entry) return entry;
    m_error = std::string("Can not find the Entry:") + key;
    if (m_misses) m_misses->TellKey(section, key);
    return nullptr;
}

bool QoIni::GetEntry(const char* section, const char* key, std::string* value) const {
    if (!value) return false;
    value->clear();
    const QoEntry* entry = GetItem(section, key);
    if (entry) *value = entry->value;
    return entry != nullptr;
}

const char* QoIni::GetEntry(const char* section, const char* key) const {
    static std::string value;
    GetEntry(section, key, &value);
    return value.c_str();
}

QoSection& QoIni::GetOrCreateSection(const char* section) {
    if (QoSection* found = FindSection(section)) return *found;
    m_sections.push_back(std::make_unique<QoSection>(section));
    m_sections.back()->m_misses = m_misses;
    return *m_sections.back();
}

QoEntry& QoIni::GetOrCreateEntry(const char* section, const char* key) {
    return GetOrCreateSection(section).GetOrCreateEntry(key);
}

void QoIni::SetEntry(const char* section, const char* key, const char* value) {
    GetOrCreateEntry(section, key).value = value;
}

void QoIni::SetEntry(const char* section, const char* key, bool value) {
    SetEntry(section, key, value ? "true" : "false");
}

void QoIni::SetEntry(const char* section, const char* key, float value) {
    SetEntry(section, key, std::to_string(value));
}

void QoIni::DelEntry(const char* section, const char* key) {
    if (QoSection* found = FindSection(section)) found->DelEntry(key);
}

void QoIni::DelSection(const char* section) {
    const auto found = FindIn(m_sections, section, &QoSection::name);
    if (found != m_sections.end()) m_sections.erase(found);
}

void QoIni::Clear() {
    m_sections.clear();
    m_error.clear();
}

}  // namespace qo_lib
