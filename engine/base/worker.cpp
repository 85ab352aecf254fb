#include "engine/base/worker.h"

namespace engine {

void Worker::Post(std::function<void()> job) {
    const std::lock_guard lock(m_mutex);
    m_jobs.push_back(std::move(job));
    m_stopping = false;
    m_wake.notify_one();
    if (m_thread.joinable()) return;
    m_thread = std::thread([this] {
        while (const std::function<void()> next = AwaitJob()) next();
    });
}

void Worker::Stop() {
    std::unique_lock lock(m_mutex);
    m_jobs.clear();
    m_stopping = true;
    m_wake.notify_one();
    lock.unlock();
    if (m_thread.joinable()) m_thread.join();
}

std::function<void()> Worker::AwaitJob() {
    std::unique_lock lock(m_mutex);
    m_wake.wait(lock, [this] { return m_stopping || !m_jobs.empty(); });
    if (m_stopping) return nullptr;
    std::function<void()> job = std::move(m_jobs.front());
    m_jobs.pop_front();
    return job;
}

}  // namespace engine
