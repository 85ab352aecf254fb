#pragma once

// The tables that only the screens need: talents, effects, guide steps, function levels and introductions.
// They load after ResourceInit, once the screen has its size; the log names the first that fails.
bool LoadClientTables();
void UnloadClientTables();  // also after a failed load
