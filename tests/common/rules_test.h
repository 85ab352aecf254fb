#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "common/world/rules_host.h"
#include "common/world/world.h"
#include "qo_lib/folder_files.h"
#include "qo_lib/util.h"
#include "tests/common/test_clock.h"
#include "tests/qo_lib/temporary_folder.h"

// The game's assets, seeded random numbers and a clock that stands still, but nothing started yet. Files that a test
// writes are found before the assets.
class AssetsTest : public testing::Test {
protected:
    AssetsTest() {
        qo_lib::QoFile::StaticSetDefaultMgr(&m_files);
        qo_lib::qoRandomSeed(1);
    }
    ~AssetsTest() override { qo_lib::QoFile::StaticSetDefaultMgr(nullptr); }

    void WriteFile(const std::string& name, const std::string& content) const {
        std::filesystem::create_directories(std::filesystem::path(folder.Path(name)).parent_path());
        folder.Write(name, content);
    }

    TestClock clock;
    TemporaryFolder folder;

private:
    qo_lib::QoFolderFiles m_files{{folder.Path(), TOLVARNE_ASSETS}};
};

// The shared rules at work, without a client. A test with tables of its own writes them in its fixture's constructor.
class RulesTest : public AssetsTest {
protected:
    void SetUp() override { ASSERT_TRUE(rules.Start()); }

    void Pass(uint32_t milliseconds, uint32_t step = 25) {
        for (uint32_t passed = 0; passed < milliseconds; passed += step) {
            const uint32_t elapsed = std::min(step, milliseconds - passed);
            clock.Pass(elapsed);
            rules.Step(elapsed);
        }
    }

    CRulesHost rules;
};
