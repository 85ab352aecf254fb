#pragma once

#include "qo_lib/log.h"

// For the actions' own code: returns the condition, and logs the given name when it is false.
#define ACTION_CHECK(condition, name) \
    ((condition) || (qo_lib::qoLog().Error("LOG_PROCESS_ERROR(%s) at line %d in %s.", name, __LINE__, __func__), false))
