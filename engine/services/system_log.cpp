/*
 * Formats a message as printf does and writes it to Android's log, or to the standard error stream
 * on other platforms.
 */
#include "engine/services/system_log.h"

#include <cstdarg>
#include <cstdio>

#ifdef __ANDROID__
#include <android/log.h>
#endif

namespace engine {
namespace {

constexpr const char* kTag = "qolog";
constexpr size_t kLongestLine = 4000;  // Android cuts longer lines

}  // namespace

void SystemLog(const char* format, ...) {
    char line[kLongestLine];
    va_list arguments;
    va_start(arguments, format);
    // Cuts the text after 3999 characters, which leaves room for the closing zero.
    std::vsnprintf(line, sizeof(line), format, arguments);
    va_end(arguments);
#ifdef __ANDROID__
    __android_log_write(ANDROID_LOG_DEBUG, kTag, line);
#else
    std::fprintf(stderr, "%s: %s\n", kTag, line);
#endif
}

}  // namespace engine
