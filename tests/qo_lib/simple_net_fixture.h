#pragma once

#include "qo_lib/base.h"
#include "qo_lib/ini.h"
#include "qo_lib/simple_net.h"
#include "tests/qo_lib/tick_fixture.h"

namespace qo_lib {

// Runs the library's engines for one test.
class SimpleNetTest : public TickTest {
protected:
    SimpleNetTest() { StartEngines(); }
    void TearDown() override { QoBase::Instance().Exit(); }  // before the test's members, which the sockets use

    void Tick() override { QoBase::Instance().Tick(); }

    static void StartEngines() {
        QoIni config;
        EXPECT_TRUE(config.LoadFile("+[net]\n"));
        EXPECT_TRUE(QoBase::Instance().Init(config));
    }
    static Qo_NetSimple& Engine() { return *static_cast<Qo_NetSimple*>(QoBase::Instance().GetEnginePtr("netsimple")); }
};

}  // namespace qo_lib
