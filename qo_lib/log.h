#pragma once

#include <atomic>
#include <cstdarg>
#include <string>

namespace qo_lib {

class QoIni;

// The process-wide text log: one line for each call, with the local time and the level.
//
// It is silent until Init has read the section "log": "print" sends lines to standard output,
// "file" appends them to a file in the writable folder. The file is opened again for each line,
// so that it is complete after a crash. So log events, not frames. Any thread may write.
class QoLog {
public:
    bool Init(const QoIni& config);
    void Exit() {}

    // The function is called for every error and warning, on the thread that writes it, whatever the log's
    // configuration is. Null removes it.
    using Listener = void (*)(const char* message);
    void SetListener(Listener listener) { m_listener = listener; }

    void Info(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void Error(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void Warning(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void Notice(const char* format, ...) __attribute__((format(printf, 2, 3)));

private:
    void WriteLine(const char* level, Listener listener, const char* format, va_list arguments);

    bool m_toFile = false;
    bool m_initialised = false;
    bool m_toOutput = false;
    std::string m_path;
    std::atomic<Listener> m_listener{nullptr};
};

QoLog& qoLog();

}  // namespace qo_lib
