#pragma once

#include <initializer_list>
#include <string>

namespace qo_lib {
class QoIni;
class QoLuaScript;
}  // namespace qo_lib

// Runs "Lua/GameCommon.lua" and the scripts that the documents list under [lualist], then binds the game.
bool LoadGameScripts(qo_lib::QoLuaScript& script, std::initializer_list<const qo_lib::QoIni*> lists);

// Runs one more file. A failure is logged with its reason, as those above are.
bool RunScriptFile(qo_lib::QoLuaScript& script, const std::string& file);

// Gives a script the game's classes and global functions.
void BindGame(qo_lib::QoLuaScript& script);
