#pragma once

namespace engine {

// Writes a line with the tag "qolog" to Android's log at debug level, elsewhere to standard error. Unlike qoLog() it
// works before any configuration has been read. Any thread may write.
void SystemLog(const char* format, ...) __attribute__((format(printf, 1, 2)));

}  // namespace engine
