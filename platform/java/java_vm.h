#pragma once

#include <jni.h>

#include <string>
#include <vector>

// The Java part in a real VM. Only code that Java calls directly needs this header.
namespace platform {

constexpr const char* kBridgeClass = "com/tolvarne/game/Bridge";
constexpr jint kJniVersion = JNI_VERSION_1_4;

// An entry in a table of native methods of the bridge class.
template <class Function>
JNINativeMethod Native(const char* name, const char* signature, Function* function) {
    return {const_cast<char*>(name), const_cast<char*>(signature), reinterpret_cast<void*>(function)};
}

// Registers the native methods and makes the bridge class the Java part. False, with a line in the system's log, when
// the class or one of the methods is missing. Call it from JNI_OnLoad: on other threads the app's classes may not be
// found.
bool ConnectToJava(JavaVM& vm, const std::vector<JNINativeMethod>& natives);

std::string TextOf(JNIEnv& env, jstring text);  // as UTF-8; empty for null

}  // namespace platform
