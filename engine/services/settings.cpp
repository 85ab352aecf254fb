/*
 * Holds texts by key in memory and stores them as one flat JSON object. Open fills the map through
 * JsonFile, the typed readers parse the stored text at each call, and the setters only mark a
 * change for Flush to write. Flags and numbers are texts in the file too: "5", not 5.
 */
#include "engine/services/settings.h"

#include <rapidjson/prettywriter.h>

#include <charconv>
#include <filesystem>

#include "engine/base/lasting.h"
#include "engine/services/json.h"
#include "engine/services/saving.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

std::string AsJson(const std::map<std::string, std::string>& values) {
    rapidjson::StringBuffer text;
    rapidjson::PrettyWriter<rapidjson::StringBuffer> writer(text);
    writer.StartObject();
    for (const auto& [key, value] : values) {
        writer.Key(key.data(), static_cast<rapidjson::SizeType>(key.size()));
        writer.String(value.data(), static_cast<rapidjson::SizeType>(value.size()));
    }
    writer.EndObject();
    return std::string(text.GetString(), text.GetSize()) + '\n';
}

}  // namespace

void SettingsFile::Open(std::string path) {
    *this = {};
    m_path = std::move(path);
    std::error_code error;
    // A missing file isn't damage: the path is kept, and the first Flush after a change creates
    // the file.
    if (std::filesystem::status(m_path, error).type() == std::filesystem::file_type::not_found || Read()) return;
    // Read may have stored some values before it met the fault.
    m_values.clear();
    // Without a path, Flush can't overwrite a damaged file that couldn't be moved.
    if (!SetDamagedFileAside(m_path)) m_path.clear();
}

void SettingsFile::Close() {
    Flush();
    *this = {};
}

bool SettingsFile::Read() {
    JsonFile file(m_path);
    // A member that isn't a text fails the file, so Open treats the whole file as damaged.
    for (const Json& member : file.Root().Members()) m_values[member.Key()] = member.Text();
    return file.IsGood();
}

bool SettingsFile::Flag(const std::string& key, bool fallback) const {
    const std::string text = Text(key);
    return text == "true" || (text != "false" && fallback);
}

int SettingsFile::Integer(const std::string& key, int fallback) const {
    const std::string text = Text(key);
    const char* const end = text.data() + text.size();
    int value = 0;
    const std::from_chars_result read = std::from_chars(text.data(), end, value);
    // The whole text must be a number: "12px" and an empty text give the fallback.
    return read.ec == std::errc() && read.ptr == end ? value : fallback;
}

std::string SettingsFile::Text(const std::string& key, const std::string& fallback) const {
    const auto found = m_values.find(key);
    return found == m_values.end() ? fallback : found->second;
}

void SettingsFile::SetText(const std::string& key, const std::string& value) {
    // Has is needed because Text also gives an empty text for a missing key, and storing an empty
    // value would be skipped.
    if (Has(key) && Text(key) == value) return;
    m_values[key] = value;
    m_changed = true;
}

void SettingsFile::Remove(const std::string& key) {
    if (m_values.erase(key) != 0) m_changed = true;
}

bool SettingsFile::Flush() {
    if (!m_changed) return true;
    if (m_path.empty()) {
        qo_lib::qoLog().Error("settings cannot be saved: they have no file");
        return false;
    }
    m_changed = !SaveFile(m_path, AsJson(m_values));
    return !m_changed;
}

SettingsFile& Settings() {
    return Lasting<SettingsFile>();
}

}  // namespace engine
