/*
 * Collects the texts of language files by key and translates messages with them. LanStringTableAdd
 * runs a temporary table object over a file; its LoadLine puts keys and texts into containers
 * shared by all files. LanStringFind and TellText read these until LanStringTableExit empties
 * them.
 */
#include "common/data/language.h"

#include <deque>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "common/data/columns.h"
#include "common/data/res_table.h"
#include "qo_lib/log.h"

namespace {

// Keys and texts never move. So finding one needs no copy of the key, and a pointer to the text can be returned.
std::deque<std::string> g_storage;
// Both the key and the text point into g_storage, so an entry is valid only as long as its strings
// are there.
std::unordered_map<std::string_view, const char*> g_texts;
void (*g_missingTextListener)(const char* key) = nullptr;

constexpr std::string_view kTold = "TOLD_";
constexpr std::string_view kVerbatim = "TOLD_|";  // the rest isn't a key

const std::string& Keep(std::string text) {
    return g_storage.emplace_back(std::move(text));
}

// Adds the texts of one file to the language table.
class CGameResTableLanAgent : public CGameResTable<std::string> {
public:
    explicit CGameResTableLanAgent(const char* prefix) : m_prefix(prefix && *prefix ? std::string(prefix) + "_" : "") {}

private:
    // LoadRows calls this before it loads the row. It changes the caller's key in place, so log
    // messages show the prefix too, and keeps a copy for LoadLine, which isn't given the key.
    void LoadStrID(std::string& key) override { m_key = key.insert(0, m_prefix); }

    ERowResult LoadLine(const qo_lib::QoCsvLine& line, std::string&, bool) override {
        // A repeated key is logged but the row is accepted, so the rest of the file still loads.
        if (g_texts.count(m_key)) {
            qo_lib::qoLog().Error("Lan '%s' id %s dup.", GetFileName().c_str(), m_key.c_str());
        } else {
            g_texts.emplace(Keep(m_key), Keep(line["LAN"].Str()).c_str());
        }
        return kRowAccepted;
    }

    std::string m_prefix;
    std::string m_key;
};

}  // namespace

bool LanStringTableAdd(const char* path, const char* prefix) {
    return CGameResTableLanAgent(prefix).LoadByStr(path);
}

bool LoadLanguageFile(const std::string& path, const char* prefix) {
    if (LanStringTableAdd(path.c_str(), prefix)) return true;
    qo_lib::qoLog().Notice("Add language table '%s' FAILED", path.c_str());
    return false;
}

void LanStringTableExit() {
    // The map goes first, because its keys are views of the strings in the storage.
    g_texts.clear();
    g_storage.clear();
}

const char* LanStringFind(const char* key) {
    const auto found = key ? g_texts.find(key) : g_texts.end();
    if (found != g_texts.end()) return found->second;
    // A null key has no text and isn't reported; the function then returns null.
    if (key && g_missingTextListener) g_missingTextListener(key);
    return key;
}

std::string TellText(const std::string& text) {
    // Must be tested before kTold, which is the beginning of this mark too: "TOLD_|TOLD_X" becomes
    // "TOLD_X".
    if (text.compare(0, kVerbatim.size(), kVerbatim) == 0) return text.substr(kVerbatim.size());
    if (text.compare(0, kTold.size(), kTold) != 0) return text;
    std::vector<std::string> parts = SplitList<std::string>(text, "|");
    // Searches the map directly, so an unknown key doesn't reach the listener and the whole text
    // is returned as it came.
    const auto found = g_texts.find(parts.front());
    if (found == g_texts.end()) return text;
    // Makes both indexes below valid: "TOLD_MAIL_RANK|7" has two parts and gets an empty third
    // one. Values after the second are dropped.
    parts.resize(3);
    return FormatText(found->second, parts[1], parts[2]);
}

std::string AsWritten(const std::string& text) {
    return text.compare(0, kTold.size(), kTold) == 0 ? std::string(kVerbatim) + text : text;
}

void SetMissingTextListener(void (*listener)(const char* key)) {
    g_missingTextListener = listener;
}
