/*
 * Checks that the base can be started and ended repeatedly, and that a failed start leaves nothing
 * set. qoBaseInit takes a configuration and optionally a file manager, which qoFile() returns
 * until qoBaseExit puts the default one back. Sections of the configuration decide which engines
 * exist.
 */
#include "qo_lib/base.h"

#include <gtest/gtest.h>

#include "qo_lib/file.h"

using namespace qo_lib;

// The leading plus sign marks the string as the configuration itself; without it the string is a
// file's name, as "none.ini" below.
static const char* const kConfig = "+[base]\nname=client\n[log]\nprint=1";

TEST(Base, StartsAndEndsAgainAndAgain) {
    for (int i = 0; i < 3; ++i) {
        QoFile files;
        ASSERT_TRUE(qoBaseInit(kConfig, &files));
        EXPECT_EQ(&qoFile(), &files);
        EXPECT_EQ(QoBase::Instance().GetProcessName(), "client");
        EXPECT_EQ(QoBase::Instance().GetEnginePtr("net"), nullptr) << "no section, no engine";
        QoBase::Instance().Tick();
        qoBaseExit();
        EXPECT_EQ(&qoFile(), &QoFile::StaticGetDefaultMgr());
    }
}

TEST(Base, FailedStartLeavesNothingBehind) {
    QoFile files;
    testing::internal::CaptureStdout();
    EXPECT_FALSE(qoBaseInit("none.ini", &files));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "init base engine error Can not open file:none.ini\n");
    EXPECT_EQ(&qoFile(), &QoFile::StaticGetDefaultMgr());
}

TEST(Base, SectionNetBringsTheEngines) {
    ASSERT_TRUE(qoBaseInit("+[net]"));
    QoEngine* engine = QoBase::Instance().GetEnginePtr("net");
    ASSERT_NE(engine, nullptr);
    EXPECT_STREQ(engine->GetEngineName(), "net");
    QoBase::Instance().Tick();
    qoBaseExit();
    EXPECT_EQ(QoBase::Instance().GetEnginePtr("net"), nullptr);
}
