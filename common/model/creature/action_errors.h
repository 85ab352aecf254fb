#pragma once

#include "qo_lib/log.h"

// For the actions' own code: the condition's value, and a log line under the given name when it does not hold.
#define ACTION_CHECK(condition, name) \
    ((condition) || (qo_lib::qoLog().Error("LOG_PROCESS_ERROR(%s) at line %d in %s.", name, __LINE__, __func__), false))
