#pragma once

namespace qo_lib {
class QoLuaScript;
}

// Makes the script's math.random use the game's own random numbers, so that qoRandomSeed also repeats the decisions of
// scripts. The script's math.randomseed has no effect any more.
void BindRandom(qo_lib::QoLuaScript& script);
