#include "platform/java/java_recorder.h"

#include <utility>

namespace platform {

void JavaRecorder::AnswerDialog(bool positive) {
    positive ? CallsFromJava().OnPositive() : CallsFromJava().OnNegative();
}

void JavaRecorder::Call(const std::string& method, const std::vector<std::string>& texts) {
    std::vector<std::string> call = texts;
    call.insert(call.begin(), method);
    m_calls.Post(std::move(call));
}

}  // namespace platform
