#pragma once

#include <memory>
#include <string>
#include <vector>

namespace qo_lib {

class QoFile;
class QoIni;

// A part of the library that does a little work in every tick of the main loop.
class QoEngine {
public:
    virtual ~QoEngine() = default;
    virtual bool Init(const QoIni& config) = 0;
    virtual void Exit() = 0;
    virtual void Tick() = 0;
    virtual const char* GetEngineName() const = 0;
};

// The library's root: it owns the engines, ticks them in order and finds them by name.
//
// "net" (framed connections) and "netsimple" (plain sockets, HTTP server) exist when the configuration
// has a section "net".
class QoBase {
public:
    static QoBase& Instance();

    bool Init(const QoIni& config);
    void Tick();
    void Exit();
    QoEngine* GetEnginePtr(const char* name) const;
    const std::string& GetProcessName() const { return m_name; }

private:
    bool AddEngine(std::unique_ptr<QoEngine> engine, const QoIni& config);

    std::vector<std::unique_ptr<QoEngine>> m_engines;
    std::string m_name;
};

// Starts the whole library: configuration (a file name, or the text itself when it begins with "+"), events, engines,
// log. The file manager is borrowed until qoBaseExit; null means plain files. A failed start prints its reason and
// cleans up the library.
bool qoBaseInit(const char* config, QoFile* files = nullptr);
void qoBaseExit();

}  // namespace qo_lib
