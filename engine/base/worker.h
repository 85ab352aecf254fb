#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// A thread that works off jobs in their order; it starts with the first one. Post and Stop belong to one thread.
// A job is run and destroyed on the other, so it must hold no counted object.
class Worker {
public:
    ~Worker() { Stop(); }

    void Post(std::function<void()> job);
    void Await();  // until the jobs posted so far are done
    void Stop();   // waits for the job under way and drops the others

private:
    std::function<void()> AwaitJob();  // an empty one when it is to stop

    std::mutex m_mutex;
    std::condition_variable m_wake;
    std::deque<std::function<void()>> m_jobs;
    bool m_stopping = false;
    std::thread m_thread;
};

}  // namespace engine
