#pragma once

namespace qo_lib {
class QoLuaScript;
}

// Gives a script the game's global functions: log, texts, chance, a player's draws, help hero and bag, and what the
// tables say of heroes and items. Those of a player take an object id first; one of the wrong kind is logged, and they
// change nothing.
void RegGlobalAPI(qo_lib::QoLuaScript& script);
