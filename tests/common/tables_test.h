#pragma once

#include "common/data/resources.h"
#include "common/expr/game_expression.h"
#include "tests/common/rules_test.h"

// The shared tables alone, without scripts or a world. The host only provides the time.
class TablesTest : public AssetsTest {
protected:
    ~TablesTest() override { Exit(); }

    bool Init(const std::string& messagePrefix = "") {
        return m_special.LoadFile("game_special.ini") && ResourceInit("", m_special, messagePrefix);
    }
    static void Exit() {
        ResourceExit();
        DeleteGameExpr();
    }

private:
    CRulesHost m_host;
    qo_lib::QoIni m_special;
};
