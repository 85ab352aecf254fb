#pragma once

namespace qo_lib {
class QoLuaScript;
}

// Lets the script's math.random draw from the game's own numbers, so that qoRandomSeed repeats what scripts decide
// too. Its math.randomseed changes nothing any more.
void BindRandom(qo_lib::QoLuaScript& script);
