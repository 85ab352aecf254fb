#pragma once

#include <functional>
#include <memory>
#include <string>

#include "common/world/game_host.h"
#include "qo_lib/ini.h"

// Runs the shared rules without a client: for a server, a test or a benchmark.
//
// Start loads the settings, scripts and tables through qoFile(), and creates the world with the systems of
// "rules.ini". The destructor ends everything. Only Step moves the battle clock.
class CRulesHost : public CGameHost {
public:
    ~CRulesHost() override;

    bool Start();  // the log says why not
    void Step(uint32_t elapsedMs);

    uint32_t GetServerTime() const override;
    uint32_t GetLocalMSecond() const override { return m_clock; }
    qo_lib::QoLuaScript* GetScript() const override { return m_script; }
    bool SendPacket(CGameUser* user, qo_lib::QoPacket& packet, bool flag) override;

    bool DecidesServerFights() const override { return runsFights; }

    bool runsFights = false;                                  // as a server does: see DecidesServerFights
    std::function<bool(CGameUser*, qo_lib::QoPacket&)> send;  // without it nothing can be sent

private:
    qo_lib::QoIni m_config;
    qo_lib::QoIni m_special;
    qo_lib::QoLuaScript* m_script = nullptr;
    uint32_t m_clock = 1000;  // not 0, which means "never" in many places
};
