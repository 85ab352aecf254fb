#pragma once

#include <string>
#include <vector>

#include "engine/base/inbox.h"
#include "platform/java/java_part.h"

namespace platform {

// Replaces the Java part while this object exists. It records the calls, and answers when it is told to. The game hears
// an answer in its next frame. Only one may exist at a time.
class JavaRecorder : private JavaPart {
public:
    using Calls = std::vector<std::vector<std::string>>;  // for each call: the method's name, then its texts

    JavaRecorder() { SetJavaPart(this); }
    ~JavaRecorder() override { SetJavaPart(nullptr); }

    Calls TakeCalls() { return m_calls.TakeAll(); }  // the calls since the last time

    void AnswerDialog(bool positive);
    void EndVideo() { CallsFromJava().playFinish(); }
    void Locate(double latitude, double longitude) { CallsFromJava().UpdateBaiDu(latitude, longitude); }
    void SetVersion(const std::string& name) { CallsFromJava().setVersionName(name); }

private:
    void Call(const std::string& method, const std::vector<std::string>& texts) override;

    engine::Inbox<std::vector<std::string>> m_calls;
};

}  // namespace platform
