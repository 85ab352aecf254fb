#pragma once

#include <gtest/gtest.h>

#include <sstream>
#include <string>

#include "qo_lib/ini.h"
#include "qo_lib/log.h"

// Collects everything that the log and other code print, from its creation until Text.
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
        const std::string text = testing::internal::GetCapturedStdout();
        if (testing::Test::HasFailure() && !m_hadFailed) std::fputs(text.c_str(), stdout);  // the reason is in it
        return text;
    }

    // In place of Text: only its errors and warnings.
    std::string Complaints() {
        std::istringstream text(Text());
        std::string found;
        for (std::string line; std::getline(text, line);) {
            if (line.find(" Error: ") != line.npos || line.find(" Warning: ") != line.npos) found += line + '\n';
        }
        return found;
    }

private:
    static void Print(const char* value) {
        qo_lib::QoIni config;
        config.SetEntry("log", "print", value);
        qo_lib::qoLog().Init(config);
    }

    const bool m_hadFailed = testing::Test::HasFailure();
    bool m_ended = false;
};
