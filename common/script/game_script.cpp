/*
 * Prepares a Lua interpreter for the game. LoadGameScripts binds the random functions, runs the
 * common file, then the listed ones in their order, and calls BindGame last. Code at the top level
 * of those files therefore can't count on the game's classes and global functions. The first file
 * that fails ends the loading, and BindGame is not reached.
 */
#include "common/script/game_script.h"

#include "common/model/creature/attributes.h"
#include "common/script/global_functions.h"
#include "common/script/script_random.h"
#include "common/systems/shop/shop.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/ini.h"
#include "qo_lib/lua.h"

namespace {

// The interpreter names the line; it says nothing of a missing file.
bool RunFile(qo_lib::QoLuaScript& script, const std::string& file, const std::string& error) {
    if (script.RunFile(file.c_str())) return true;
    qo_lib::LogMistake(error, "%s", *script.GetError() ? script.GetError() : "the file cannot be read");
    return false;
}

}  // namespace

bool LoadGameScripts(qo_lib::QoLuaScript& script, std::initializer_list<const qo_lib::QoIni*> lists) {
    BindRandom(script);  // before they run: a script may keep the function in a local
    if (!RunScriptFile(script, "Lua/GameCommon.lua")) return false;
    for (const qo_lib::QoIni* list : lists) {
        const qo_lib::QoSection* files = list->FindSection("lualist");
        // The key of an entry is the file's name; its value is not used. A document without the
        // section adds no files.
        for (const auto* file = files ? files->FirstEntry() : nullptr; file; file = files->NextEntry()) {
            if (!RunFile(script, file->key, "Load Script " + file->key + " Error")) return false;
        }
    }
    BindGame(script);
    return true;
}

bool RunScriptFile(qo_lib::QoLuaScript& script, const std::string& file) {
    return RunFile(script, file, "Load Script '" + file + "' Error");
}

void BindGame(qo_lib::QoLuaScript& script) {
    BindRandom(script);
    SAttrValue::StaticInitScript(script);
    SCreData::StaticInitScript(script);
    CShop::StaticInitScript(script);
    RegGlobalAPI(script);
}
