#pragma once

#include <gtest/gtest.h>

#include <string>

#include "qo_lib/ini.h"
#include "qo_lib/log.h"

// Collects what the log and everybody else prints, from its start until Text.
class LogCapture {
public:
    LogCapture() {
        Print("true");
        testing::internal::CaptureStdout();
    }
    ~LogCapture() {
        if (!m_ended) Text();
    }

    std::string Text() {
        m_ended = true;
        Print("false");
        return testing::internal::GetCapturedStdout();
    }

private:
    static void Print(const char* value) {
        qo_lib::QoIni config;
        config.SetEntry("log", "print", value);
        qo_lib::qoLog().Init(config);
    }

    bool m_ended = false;
};
