#pragma once

#include "common/world/game_host.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

// Calls a function of the game's scripts. False when there are none, or when it fails: then the script's own words
// are logged through the "%s" of the error text, and the results are not to be trusted.
template <class... Arguments>
bool CallScript(const char* errorText, const char* function, const char* signature, Arguments... arguments) {
    if (!GameScript()) return false;
    const char* error = GameScript()->Call(function, signature, arguments...);
    if (error) qo_lib::qoLog().Error(errorText, error);
    return !error;
}
