#pragma once

#include <cstdlib>

#include "common/world/rules_host.h"
#include "qo_lib/folder_files.h"

// Provides the game's assets while it exists.
class BenchAssets {
public:
    BenchAssets() { qo_lib::QoFile::StaticSetDefaultMgr(&m_files); }
    ~BenchAssets() { qo_lib::QoFile::StaticSetDefaultMgr(nullptr); }

private:
    qo_lib::QoFolderFiles m_files{{TOLVARNE_ASSETS}};
};

// The shared rules at work on them.
class BenchRules : BenchAssets, public CRulesHost {
public:
    BenchRules() {
        if (!Start()) std::abort();
    }
};
