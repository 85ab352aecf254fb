#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>

namespace qo_lib {

// A lock that its own thread may take again.
class QoMutex {
public:
    void lock() { m_mutex.lock(); }
    void unlock() { m_mutex.unlock(); }

private:
    std::recursive_mutex m_mutex;
};

using QoLockGuard = std::lock_guard<QoMutex>;

// One thread that runs one function once.
//
// The function must end by itself when its owner sets a flag: Destroy only waits for the end. The
// owner first wakes the function if it blocks, then calls Destroy, and keeps everything that
// the function uses until Destroy has returned true.
class QoThread {
public:
    QoThread() = default;
    QoThread(const QoThread&) = delete;
    QoThread& operator=(const QoThread&) = delete;
    virtual ~QoThread() = default;

    template <class T, class Argument>
    bool Create(T* object, void (T::*function)(Argument*), Argument* argument);
    template <class T>
    bool Create(T* object, void (T::*function)());
    bool Create(void (*function)(void*), void* argument);

    bool Destroy(uint32_t timeoutMs = 0);  // 0 means 15 seconds; true when the function has ended
    bool IsRunning() const { return m_running && *m_running; }

private:
    bool Start(std::function<void()> body);
    static bool Refuse(const char* reason);

    std::shared_ptr<std::atomic<bool>> m_running;  // shared with the thread, which may outlive this object
};

template <class T, class Argument>
bool QoThread::Create(T* object, void (T::*function)(Argument*), Argument* argument) {
    if (!object) return Refuse("create thread error, obj is null!");
    if (!function) return Refuse("create thread error, func is null!");
    return Start([=] { (object->*function)(argument); });
}

template <class T>
bool QoThread::Create(T* object, void (T::*function)()) {
    if (!object) return Refuse("create thread error, obj is null!");
    if (!function) return Refuse("create thread error, func is null!");
    return Start([=] { (object->*function)(); });
}

}  // namespace qo_lib
