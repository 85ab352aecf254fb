#pragma once

#include <map>
#include <string>

namespace engine {

// Values by key that outlast the process. They stay in memory until Flush replaces the file in one step, so a crash
// leaves either the old or the new values. A missing value or one of another kind gives the fallback.
class SettingsFile {
public:
    // A damaged file is renamed to NAME.damagedN, and the settings start empty.
    void Open(std::string path);
    void Close();  // flushes, then forgets

    bool Has(const std::string& key) const { return m_values.count(key) != 0; }
    bool Flag(const std::string& key, bool fallback = false) const;
    int Integer(const std::string& key, int fallback = 0) const;
    std::string Text(const std::string& key, const std::string& fallback = {}) const;

    void SetFlag(const std::string& key, bool value) { SetText(key, value ? "true" : "false"); }
    void SetInteger(const std::string& key, int value) { SetText(key, std::to_string(value)); }
    void SetText(const std::string& key, const std::string& value);
    void Remove(const std::string& key);

    bool Flush();  // a failure is logged, and the next flush tries again

private:
    bool Read();

    std::string m_path;  // empty when no file may be written
    std::map<std::string, std::string> m_values;
    bool m_changed = false;
};

// The player's settings, for the engine's thread. The engine opens them, and flushes them when it pauses and ends.
// Anybody with the file can read them: passwords belong in secrets.h.
SettingsFile& Settings();

}  // namespace engine
