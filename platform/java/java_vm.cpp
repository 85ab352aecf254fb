#include "platform/java/java_vm.h"

#include <atomic>

#include "engine/base/lasting.h"
#include "engine/services/system_log.h"
#include "platform/java/java_part.h"
#include "platform/java/java_thread.h"

// Texts are passed as bytes that Java's String converts. JNI's own "UTF" functions use a variant in which emoji are
// written differently, and invalid bytes can end the process.
namespace platform {
namespace {

// Android's jni.h and the JDK's differ in this one argument.
#ifdef __ANDROID__
using AttachedEnv = JNIEnv*;
#else
using AttachedEnv = void*;
#endif

std::atomic<JavaVM*> g_vm{nullptr};

// Global references and ids, set once while the library is loaded.
struct Known {
    jclass bridge;
    jclass string;
    jmethodID stringFromBytes;
    jmethodID stringToBytes;
    jobject utf8;
} g_known;

// Null on a thread that the VM doesn't know.
JNIEnv* EnvOf(JavaVM& vm) {
    void* env = nullptr;
    return vm.GetEnv(&env, kJniVersion) == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
}

// While an exception is pending, almost every other JNI call is forbidden.
bool ClearException(JNIEnv& env) {
    if (!env.ExceptionCheck()) return false;
    env.ExceptionClear();
    return true;
}

template <class Reference>
Reference KeepForGood(JNIEnv& env, Reference local) {
    return ClearException(env) ? nullptr : static_cast<Reference>(env.NewGlobalRef(local));
}

bool LearnClasses(JNIEnv& env) {
    g_known.bridge = KeepForGood(env, env.FindClass(kBridgeClass));
    g_known.string = KeepForGood(env, env.FindClass("java/lang/String"));
    g_known.utf8 = KeepForGood(env, env.NewStringUTF("UTF-8"));
    if (!g_known.bridge || !g_known.string || !g_known.utf8) return false;
    g_known.stringFromBytes = env.GetMethodID(g_known.string, "<init>", "([BLjava/lang/String;)V");
    if (ClearException(env)) return false;
    g_known.stringToBytes = env.GetMethodID(g_known.string, "getBytes", "(Ljava/lang/String;)[B");
    return !ClearException(env);
}

// A local reference. Null when the VM has no memory for it.
jobject JavaString(JNIEnv& env, const std::string& text) {
    const auto size = static_cast<jsize>(text.size());
    const jbyteArray bytes = env.NewByteArray(size);
    if (ClearException(env)) return nullptr;
    env.SetByteArrayRegion(bytes, 0, size, reinterpret_cast<const jbyte*>(text.data()));
    const jobject string = env.NewObject(g_known.string, g_known.stringFromBytes, bytes, g_known.utf8);
    env.DeleteLocalRef(bytes);
    return ClearException(env) ? nullptr : string;
}

std::string SignatureFor(size_t texts) {
    std::string signature = "(";
    while (texts-- > 0) signature += "Ljava/lang/String;";
    return signature + ")V";
}

// Returns what went wrong, or null.
const char* CallStatic(JNIEnv& env, const std::string& name, const std::vector<std::string>& texts) {
    const jmethodID method = env.GetStaticMethodID(g_known.bridge, name.c_str(), SignatureFor(texts.size()).c_str());
    if (ClearException(env)) return "is missing";
    std::vector<jvalue> arguments(texts.size());
    for (size_t i = 0; i < texts.size(); ++i) {
        arguments[i].l = JavaString(env, texts[i]);
        if (!arguments[i].l) return "cannot be given its texts";
    }
    env.CallStaticVoidMethodA(g_known.bridge, method, arguments.data());
    return ClearException(env) ? "has thrown an exception" : nullptr;
}

class BridgeClass : public JavaPart {
public:
    void Call(const std::string& method, const std::vector<std::string>& texts) override {
        const JavaThread thread("Native call");
        JNIEnv* const env = EnvOf(*g_vm);
        if (!env) return;
        ClearException(*env);
        // A local frame releases the call's references now. On a native thread they would otherwise stay until it ends.
        const char* fault = "cannot be called for lack of memory";
        if (env->PushLocalFrame(static_cast<jint>(texts.size()) + 1) == JNI_OK) {
            fault = CallStatic(*env, method, texts);
            env->PopLocalFrame(nullptr);
        }
        ClearException(*env);
        if (fault) engine::SystemLog("the Java method %s %s", method.c_str(), fault);
    }
};

}  // namespace

bool ConnectToJava(JavaVM& vm, const std::vector<JNINativeMethod>& natives) {
    JNIEnv* const env = EnvOf(vm);
    if (!env || !LearnClasses(*env) ||
        env->RegisterNatives(g_known.bridge, natives.data(), static_cast<jint>(natives.size())) != JNI_OK) {
        if (env) ClearException(*env);
        engine::SystemLog("the Java class %s is missing, or lacks a native method", kBridgeClass);
        return false;
    }
    g_vm = &vm;
    SetJavaPart(&engine::Lasting<BridgeClass>());
    return true;
}

std::string TextOf(JNIEnv& env, jstring text) {
    if (!text) return {};
    const auto bytes = static_cast<jbyteArray>(env.CallObjectMethod(text, g_known.stringToBytes, g_known.utf8));
    if (ClearException(env)) return {};
    const jsize size = env.GetArrayLength(bytes);
    std::string utf8(static_cast<size_t>(size), '\0');
    env.GetByteArrayRegion(bytes, 0, size, reinterpret_cast<jbyte*>(utf8.data()));
    env.DeleteLocalRef(bytes);
    return utf8;
}

JavaThread::JavaThread(const char* name) {
    JavaVM* const vm = g_vm;
    if (!vm || EnvOf(*vm)) return;
    JavaVMAttachArgs arguments{kJniVersion, const_cast<char*>(name), nullptr};
    AttachedEnv env = nullptr;
    m_attached = vm->AttachCurrentThread(&env, &arguments) == JNI_OK;
    if (!m_attached) engine::SystemLog("the thread \"%s\" cannot be attached to the Java VM", name);
}

JavaThread::~JavaThread() {
    if (m_attached) g_vm.load()->DetachCurrentThread();
}

}  // namespace platform
