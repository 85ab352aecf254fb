// A setting that no code asks for may be misspelt.

#include <filesystem>
#include <set>

#include "qo_lib/ini.h"
#include "tests/common/damaged_table.h"

namespace {

namespace fs = std::filesystem;

// The folders are relative, so the test has to run from the root of the project. A missing folder
// makes the iterator throw.
std::string AllCode() {
    std::string code;
    for (const char* folder : {"client", "common", "engine", "localserver", "platform", "qo_lib", "assets/Lua"}) {
        for (const auto& file : fs::recursive_directory_iterator(folder)) {
            const fs::path kind = file.path().extension();
            if (kind == ".cpp" || kind == ".h" || kind == ".lua") code += ReadText(file.path());
        }
    }
    return code;
}

TEST(SampleSettings, EachIsReadSomewhere) {
    const std::set<std::string> lists = {"lualist", "plistRes", "maineffect", "game_system"};  // their keys are values
    const std::set<std::string> forOtherServers = {"onebattledropitem", "mixtime"};
    const std::string code = AllCode();
    // A name counts as read when it stands in double quotes anywhere in the code, even in a
    // comment. One that is put together at run time would not be found.
    const auto isRead = [&code](const std::string& name) { return code.find('"' + name + '"') != code.npos; };
    for (const std::string file : {"game_special.ini", "client_game.ini", "client_user.ini", "client_engine.ini"}) {
        qo_lib::QoIni settings;
        ASSERT_TRUE(settings.LoadFile(("assets/" + file).c_str()));
        for (const auto& section : settings.Sections()) {
            // A section for one language is read under its plain title: "zh_user" is looked for as
            // "user".
            const std::string title = section->name.substr(section->name.compare(0, 3, "zh_") == 0 ? 3 : 0);
            EXPECT_TRUE(isRead(title)) << file << ": nobody reads [" << title << "]";
            // The title of a list must still be read, but its entries are data that the code does
            // not name.
            if (lists.count(title)) continue;
            for (const auto* entry = section->FirstEntry(); entry; entry = section->NextEntry()) {
                EXPECT_TRUE(isRead(entry->key) || forOtherServers.count(entry->key))
                    << file << ": nobody reads \"" << entry->key << "\" in [" << title << "]";
            }
        }
    }
}

}  // namespace
