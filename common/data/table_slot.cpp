/*
 * Formats the reason for a rejected row, cut to 255 characters if longer, and logs it as an error.
 */
#include "common/data/table_slot.h"

#include <cstdarg>
#include <cstdio>

#include "qo_lib/log.h"

ERowResult RejectRow(const char* format, ...) {
    char reason[256];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(reason, sizeof reason, format, arguments);
    va_end(arguments);
    qo_lib::qoLog().Error("%s", reason);
    return kRowRejected;
}
