#include "qo_lib/thread.h"

#include <chrono>
#include <system_error>
#include <thread>

#include "qo_lib/log.h"

namespace qo_lib {
namespace {

constexpr uint32_t kDefaultTimeoutMs = 15000;

}  // namespace

bool QoThread::Refuse(const char* reason) {
    qoLog().Error("%s", reason);
    return false;
}

bool QoThread::Create(void (*function)(void*), void* argument) {
    if (!function) return Refuse("create thread error, func is null!");
    return Start([=] { function(argument); });
}

bool QoThread::Start(std::function<void()> body) {
    if (m_running) return Refuse("create thread error, Thread has been created!");
    auto running = std::make_shared<std::atomic<bool>>(true);
    try {
        std::thread([running, body = std::move(body)] {
            body();
            *running = false;
        }).detach();
    } catch (const std::system_error&) {
        return Refuse("create thread error, the system has no thread left!");
    }
    m_running = std::move(running);
    return true;
}

bool QoThread::Destroy(uint32_t timeoutMs) {
    if (timeoutMs == 0) timeoutMs = kDefaultTimeoutMs;
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(timeoutMs);
    while (IsRunning()) {
        if (std::chrono::steady_clock::now() >= deadline) {
            qoLog().Error("the thread can not destroy!!!!!");
            return false;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    qoLog().Info("thread destroy ok!");
    return true;
}

}  // namespace qo_lib
