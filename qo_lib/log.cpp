#include "qo_lib/log.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "qo_lib/base.h"
#include "qo_lib/file.h"
#include "qo_lib/ini.h"
#include "qo_lib/time.h"

namespace qo_lib {
namespace {

constexpr size_t kMessageSize = 5000;
constexpr size_t kFormerFiles = 9;

// Each start writes a file of its own. The names begin with the process's name and sort by time.
void DeleteOldFiles(const std::string& folder, const std::string& process) {
    namespace fs = std::filesystem;
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
        const std::string name = file->path().filename();
        if (name.compare(0, process.size() + 1, process + "_") == 0 && file->path().extension() == ".log") {
            files.push_back(file->path());
        }
    }
    std::sort(files.begin(), files.end());
    for (size_t i = 0; i + kFormerFiles < files.size(); ++i) fs::remove(files[i], error);
}

}  // namespace

QoLog& qoLog() {
    static QoLog log;
    return log;
}

bool QoLog::Init(const QoIni& config) {
    config.GetEntry("log", "print", &m_toOutput);
    config.GetEntry("log", "file", &m_toFile);
    if (m_toFile) {
        // The current file manager may only support reading. The default one knows the device's folders.
        const std::string folder = QoFile::StaticGetDefaultMgr().GetWritablePath() + "log/";
        qoFile().MakeDirectory(folder.c_str());
        DeleteOldFiles(folder, QoBase::Instance().GetProcessName());

        const QoTime now;
        char name[1024];
        std::snprintf(name, sizeof(name), "%s_%d_%02d_%02d_%02d_%02d_%02d.log",
                      QoBase::Instance().GetProcessName().c_str(), now.year, now.month, now.day, now.hour, now.minute,
                      now.second);
        m_path = folder + name;
    }
    m_initialised = true;
    return true;
}

void QoLog::WriteLine(const char* level, Listener listener, const char* format, va_list arguments) {
    const bool writes = m_initialised && (m_toOutput || m_toFile);
    if (!writes && !listener) return;

    char message[kMessageSize];
    std::vsnprintf(message, sizeof(message), format, arguments);
    if (listener) listener(message);
    if (!writes) return;

    const QoTime now;
    char line[kMessageSize + 64];
    std::snprintf(line, sizeof(line), "%d-%02d-%02d %02d:%02d:%02d %s: %s\n", now.year, now.month, now.day, now.hour,
                  now.minute, now.second, level, message);

    if (m_toOutput) std::fputs(line, stdout);
    if (m_toFile) {
        if (FILE* file = std::fopen(m_path.c_str(), "ab")) {
            std::fputs(line, file);
            std::fclose(file);
        }
    }
}

#define QO_LOG_LEVEL(Level, listener)                   \
    void QoLog::Level(const char* format, ...) {        \
        va_list arguments;                              \
        va_start(arguments, format);                    \
        WriteLine(#Level, listener, format, arguments); \
        va_end(arguments);                              \
    }
QO_LOG_LEVEL(Info, nullptr)
QO_LOG_LEVEL(Error, m_listener)
QO_LOG_LEVEL(Warning, m_listener)
QO_LOG_LEVEL(Notice, nullptr)
#undef QO_LOG_LEVEL

}  // namespace qo_lib
