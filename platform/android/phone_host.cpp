#include "platform/android/phone_host.h"

#include "platform/java/java_part.h"

namespace platform {
namespace {

const char* FlagText(bool flag) {
    return flag ? "true" : "false";
}

}  // namespace

void PhoneHost::ShowKeyboard(engine::Keyboard keyboard) {
    CallJava("showKeyboard", {FlagText(keyboard.numeric), FlagText(keyboard.secret)});
}

void PhoneHost::HideKeyboard() {
    CallJava("hideKeyboard");
}

void PhoneHost::ShowMessage(const std::string& message, const std::string& title) {
    CallJava("showMessage", {message, title});
}

void PhoneHost::PlayMusic(const std::string& path, bool loop) {
    CallJava("playMusic", {path, FlagText(loop)});
}

void PhoneHost::StopMusic() {
    CallJava("stopMusic");
}

void PhoneHost::PlayEffect(const std::string& path, bool loop) {
    CallJava("playEffect", {path, FlagText(loop)});
}

void PhoneHost::StopEffects() {
    CallJava("stopEffects");
}

void PhoneHost::SetPaused(bool paused) {
    CallJava("setSoundPaused", {FlagText(paused)});
}

}  // namespace platform
