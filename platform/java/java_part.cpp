#include "platform/java/java_part.h"

#include <atomic>

#include "engine/base/lasting.h"
#include "engine/services/mailbox.h"

namespace platform {
namespace {

std::atomic<JavaPart*> g_part{nullptr};
JavaListener* g_listener = nullptr;

// Its mailbox is held while there is no listener.
class Relay : public JavaListener {
public:
    void OnNegative() override {
        mailbox.Post([] { g_listener->OnNegative(); });
    }
    void OnPositive() override {
        mailbox.Post([] { g_listener->OnPositive(); });
    }
    void playFinish() override {
        mailbox.Post([] { g_listener->playFinish(); });
    }
    void UpdateBaiDu(double latitude, double longitude) override {
        mailbox.Post([=] { g_listener->UpdateBaiDu(latitude, longitude); });
    }
    void setVersionName(const std::string& name) override {
        mailbox.Post([name] { g_listener->setVersionName(name); });
    }

    engine::Mailbox mailbox{true};
};

}  // namespace

void CallJava(const std::string& method, const std::vector<std::string>& texts) {
    if (JavaPart* part = g_part) part->Call(method, texts);
}

void SetJavaListener(JavaListener* listener) {
    g_listener = listener;
    engine::Lasting<Relay>().mailbox.Hold(listener == nullptr);
}

void SetJavaPart(JavaPart* part) {
    g_part = part;
    if (!part) engine::Lasting<Relay>().mailbox.Clear();
}

JavaListener& CallsFromJava() {
    return engine::Lasting<Relay>();
}

}  // namespace platform
