#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// A thread that runs jobs in their order. It starts with the first job. Post and Stop must be called on the same
// thread. Jobs run and are destroyed on the worker's thread, so they must not hold counted objects.
class Worker {
public:
    ~Worker() { Stop(); }

    void Post(std::function<void()> job);
    void Await();  // waits until all jobs posted so far are done
    void Stop();   // waits for the running job and drops the others

private:
    std::function<void()> AwaitJob();  // an empty job tells the thread to stop

    std::mutex m_mutex;
    std::condition_variable m_wake;
    std::deque<std::function<void()>> m_jobs;
    bool m_stopping = false;
    std::thread m_thread;
};

}  // namespace engine
