#pragma once

#include <string>
#include <vector>

#include "engine/base/inbox.h"
#include "platform/java/java_part.h"

namespace platform {

// Takes the place of the Java part for as long as it lives: it notes the calls and answers when it is told to.
// The game hears an answer in its next frame. There is one at a time.
class JavaRecorder : private JavaPart {
public:
    using Calls = std::vector<std::vector<std::string>>;  // each is the method's name, then its texts

    JavaRecorder() { SetJavaPart(this); }
    ~JavaRecorder() override { SetJavaPart(nullptr); }

    Calls TakeCalls() { return m_calls.TakeAll(); }  // those since the last time

    void AnswerDialog(bool positive);
    void EndVideo() { CallsFromJava().playFinish(); }
    void Locate(double latitude, double longitude) { CallsFromJava().UpdateBaiDu(latitude, longitude); }
    void SetVersion(const std::string& name) { CallsFromJava().setVersionName(name); }

private:
    void Call(const std::string& method, const std::vector<std::string>& texts) override;

    engine::Inbox<std::vector<std::string>> m_calls;
};

}  // namespace platform
