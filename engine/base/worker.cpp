/*
 * Runs queued jobs one by one on a thread of its own, which takes them under the lock but calls
 * them without it, so a running job doesn't block Post.
 */
#include "engine/base/worker.h"

#include <future>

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

void Worker::Await() {
    const auto reached = std::make_shared<std::promise<void>>();
    const std::future<void> done = reached->get_future();
    // Jobs run in order, so this marker comes after those posted before it.
    Post([reached] { reached->set_value(); });
    done.wait();
}

void Worker::Stop() {
    std::unique_lock lock(m_mutex);
    m_jobs.clear();
    m_stopping = true;
    m_wake.notify_one();
    // The thread needs the mutex to see m_stopping, so joining with the lock held would wait
    // forever.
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
