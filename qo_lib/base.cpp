#include "qo_lib/base.h"

#include <sys/time.h>
#include <unistd.h>

#include <cstdint>
#include <cstdio>
#include <cstring>

#include "qo_lib/event.h"
#include "qo_lib/file.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"
#include "qo_lib/net.h"
#include "qo_lib/simple_net.h"
#include "qo_lib/time.h"
#include "qo_lib/util.h"

namespace qo_lib {
namespace {

QoFile* g_files = nullptr;

bool FailStart() {
    qoBaseExit();
    return false;
}

}  // namespace

QoFile& qoFile() {
    return g_files ? *g_files : QoFile::StaticGetDefaultMgr();
}

bool qoBaseInit(const char* config, QoFile* files) {
    if (files) g_files = files;

    timeval now{};
    gettimeofday(&now, nullptr);
    qoRandomSeed(static_cast<long>(static_cast<uint64_t>(now.tv_sec) * 1000 + now.tv_usec / 1000));

    QoIni ini;
    if (!ini.LoadFile(config, false)) {
        std::printf("init base engine error %s\n", ini.GetError());
        return FailStart();
    }
    return (eventBroadcast().Init() && QoBase::Instance().Init(ini)) || FailStart();
}

void qoBaseExit() {
    usleep(100 * 1000);
    QoBase::Instance().Exit();
    qoLog().Exit();
    g_files = nullptr;
}

QoBase& QoBase::Instance() {
    static QoBase base;
    return base;
}

bool QoBase::Init(const QoIni& config) {
    config.GetEntry("base", "name", &m_name);
    if (config.FindSection("net")) {
        if (!AddEngine(std::make_unique<Qo_NetDevice>(), config)) return false;
        if (!AddEngine(std::make_unique<Qo_NetSimple>(), config)) return false;
    }
    return qoLog().Init(config);
}

bool QoBase::AddEngine(std::unique_ptr<QoEngine> engine, const QoIni& config) {
    if (!engine->Init(config)) {
        std::printf("init %s engine error\n", engine->GetEngineName());
        return false;
    }
    m_engines.push_back(std::move(engine));
    return true;
}

void QoBase::Tick() {
    QoTime::Milliseconds();
    for (const auto& engine : m_engines) engine->Tick();
}

void QoBase::Exit() {
    for (auto& engine : m_engines) {
        engine->Exit();
        engine.reset();
    }
    m_engines.clear();
}

QoEngine* QoBase::GetEnginePtr(const char* name) const {
    for (const auto& engine : m_engines) {
        if (engine && std::strcmp(engine->GetEngineName(), name) == 0) return engine.get();
    }
    return nullptr;
}

}  // namespace qo_lib
