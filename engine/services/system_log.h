#pragma once

namespace engine {

// A line under the tag "qolog" in Android's log, at debug level; elsewhere on standard error. Unlike qoLog() it works
// before any configuration has been read. Any thread may write.
void SystemLog(const char* format, ...) __attribute__((format(printf, 1, 2)));

}  // namespace engine
