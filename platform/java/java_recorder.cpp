#include "platform/java/java_recorder.h"

#include <utility>

namespace platform {

JavaRecorder::Calls JavaRecorder::TakeCalls() {
    const std::lock_guard lock(m_mutex);
    return std::exchange(m_calls, {});
}

void JavaRecorder::AnswerDialog(bool positive) {
    positive ? CallsFromJava().OnPositive() : CallsFromJava().OnNegative();
}

void JavaRecorder::Call(const std::string& method, const std::vector<std::string>& texts) {
    const std::lock_guard lock(m_mutex);
    std::vector<std::string>& call = m_calls.emplace_back(texts);
    call.insert(call.begin(), method);
}

}  // namespace platform
