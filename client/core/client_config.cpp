/*
 * Loads the client's three ini files and draws the typed settings from them. The user settings are
 * built in layers: the app's own copy, the newest file, the sections for the player's language,
 * and last the values from g_strIni. The order matters, as a later layer overrides an earlier one
 * and the list server is read from the result.
 */
#include "client/core/client_config.h"

#include <algorithm>

#include "client/core/fonts.h"
#include "client/core/plugins.h"
#include "client/core/web_request.h"
#include "client/data/file_names.h"
#include "engine/services/files.h"
#include "qo_lib/file.h"
#include "qo_lib/log.h"
#include "qo_lib/util.h"

using qo_lib::QoIni;

std::string g_strIni;

namespace {

constexpr char kUserFile[] = "client_user.ini";

bool Require(bool loaded, const char* error) {
    if (!loaded) qo_lib::qoLog().Error("%s", error);
    return loaded;
}

std::string ReadAppsOwnUserFile() {
    for (const std::string& folder : engine::SearchPaths()) {
        // The update folder is passed over, so that the copy found is the one that came with the
        // app. The comparison counts on search paths that end in a slash.
        if (folder == GetUpdatePath() + '/') continue;
        if (const auto text = engine::ReadFile(folder + kUserFile)) return *text;
    }
    return {};
}

bool HasSectionsOf(const QoIni& model, const std::string& text) {
    QoIni document;
    // The leading plus sign marks the argument as the text itself, not as a file name.
    document.LoadFile(("+" + text).c_str());
    return std::all_of(model.Sections().begin(), model.Sections().end(),
                       [&](const auto& section) { return document.FindSection(section->name.c_str()); });
}

float ReadScale(const qo_lib::QoEntry& entry) {
    constexpr float kLeast = 1e-6f;
    const float scale = entry;
    // Zero, a negative number and NaN all fail this comparison and give 1, so nothing is scaled
    // away to nothing.
    return scale >= kLeast ? scale : 1;
}

SClientConfig::Display ReadDisplay(const qo_lib::QoSection& section) {
    SClientConfig::Display display;
    display.scale = ReadScale(section["scale"]);
    display.bossScale = ReadScale(section["boss"]);
    display.pvpScale = ReadScale(section["pvpScale"]);

    std::vector<int> position;
    qo_lib::SplitString(section["hpPos"].value, position, "|", true);
    // With fewer than two numbers the default position stays; a third one is ignored.
    if (position.size() >= 2) display.hpPos = {static_cast<float>(position[0]), static_cast<float>(position[1])};
    return display;
}

// The section "zh_tip" overrides "tip" for players whose language has that prefix.
void SpeakLanguage(QoIni& user) {
    const std::string prefix = GetMessagePrefix();
    // An empty prefix would match every section, so it ends the loop at once. The loop goes by
    // index and asks for the size each time, because SetEntry may add a section on the way.
    for (size_t i = 0; !prefix.empty() && i < user.Sections().size(); ++i) {
        const qo_lib::QoSection& own = *user.Sections()[i];
        if (own.name.compare(0, prefix.size(), prefix) != 0) continue;
        const std::string common = own.name.substr(prefix.size());
        for (const auto* entry = own.FirstEntry(); entry; entry = own.NextEntry()) {
            user.SetEntry(common.c_str(), entry->key.c_str(), entry->value);
        }
    }
}

}  // namespace

bool SClientConfig::Load(const std::string& localPath) {
    if (!Require(game.LoadFile("client_game.ini"), "load client_game.ini FAILED") ||
        !Require(LoadCfgUser(user), "load client_user.ini FAILED") ||
        !Require(special.LoadFile((localPath + "game_special.ini").c_str()), "Can not find the game special file.")) {
        return false;
    }
    TrustCertificatesOf(user);
    game.LogMisses("client_game.ini");
    user.LogMisses(kUserFile);
    // This has to run before ReadListServer and the table id below, since it may replace the
    // values that they read.
    CheckCfgUser(user);
    listServer = ReadListServer(user);
    locationTableId = user["baidu"]["sqlid"].value;
    backMusic = game["BackgroundMusic"]["backmusic"].value;
    startMusic = game["BackgroundMusic"]["startmusic"].value;
    display = ReadDisplay(game["display"]);
    return true;
}

// The app's own copy is both the base and the model for the sections that the newest file must
// have. When a section is missing, the text is cut after its last line break. Without a line
// break, npos + 1 wraps to 0 and the whole text goes.
bool LoadCfgUser(QoIni& user) {
    const bool hasOwn = user.LoadFile(("+" + ReadAppsOwnUserFile()).c_str());
    std::string newest;
    qo_lib::ReadWholeFile(qo_lib::qoFile(), kUserFile, newest, "rt");
    // A file that lacks sections may end in half an address: its unfinished line does not count.
    if (!HasSectionsOf(user, newest)) newest.erase(newest.find_last_of('\n') + 1);
    const bool hasNewest = user.Merge(("+" + newest).c_str());
    SpeakLanguage(user);
    return hasNewest || hasOwn;
}

void CheckCfgUser(QoIni& user) {
    QoIni answer;
    if (g_strIni.empty() || !answer.LoadFile(g_strIni.c_str())) return;
    const std::string channel = PluginsMgr()->GetChannelId();

    // The entry for the player's channel comes first, then the default. If both are empty, the
    // host in the user file stays; the port works the same way, with 0 for a missing one.
    std::string host = answer["ServerIp"][channel.c_str()].value;
    if (host.empty()) host = answer["ServerIp"]["default"].value;
    if (!host.empty()) user.SetEntry("network", "ServerIp", host);

    int port = answer["port"][channel.c_str()];
    if (port == 0) port = answer["port"]["default"];
    if (port != 0) user.SetEntry("network", "port", port);

    const std::string& table = answer["baidu"]["sqlid"].value;
    // Unlike host and port, this is set in any case, so an answer without a table replaces the id
    // in the user file with the fixed one.
    user.SetEntry("baidu", "sqlid", table.empty() ? "93408" : table);
}

SServerAddress ReadListServer(const QoIni& user) {
    return {user["network"]["ServerIp"].value, user["network"]["port"]};
}

std::vector<std::string> ListedKeys(const QoIni& ini, const char* section) {
    std::vector<std::string> keys;
    const qo_lib::QoSection& list = ini[section];
    for (const qo_lib::QoEntry* entry = list.FirstEntry(); entry; entry = list.NextEntry()) keys.push_back(entry->key);
    return keys;
}

void CheckFullPath(std::string& folder) {
    // An empty folder stays empty, because a lone slash would mean the root.
    if (!folder.empty() && folder.back() != '/') folder += '/';
}
