#include "qo_lib/thread.h"

#include <gtest/gtest.h>

#include <future>

#include "log_capture.h"

using namespace qo_lib;

class Worker {
public:
    void Wait(std::promise<void>* end) {
        end->get_future().wait();
        hasEnded = true;
    }
    std::atomic<bool> hasEnded{false};
};

TEST(Thread, RunsOnceAndIsWaitedFor) {
    Worker worker;
    std::promise<void> end;
    QoThread thread;
    ASSERT_TRUE(thread.Create(&worker, &Worker::Wait, &end));
    {
        LogCapture log;
        EXPECT_FALSE(thread.Destroy(1)) << "the function still waits";
        EXPECT_NE(log.Text().find("Error: the thread can not destroy!!!!!"), std::string::npos);
    }
    EXPECT_TRUE(thread.IsRunning());

    end.set_value();
    EXPECT_TRUE(thread.Destroy());
    EXPECT_TRUE(worker.hasEnded);

    LogCapture log;
    EXPECT_FALSE(thread.Create(&worker, &Worker::Wait, &end));
    EXPECT_FALSE(QoThread().Create(static_cast<Worker*>(nullptr), &Worker::Wait, &end));
    EXPECT_FALSE(QoThread().Create(nullptr, nullptr));
    const std::string lines = log.Text();
    for (const char* reason : {"Thread has been created!", "obj is null!", "func is null!"}) {
        EXPECT_NE(lines.find(std::string("Error: create thread error, ") + reason), std::string::npos) << lines;
    }
}

TEST(Thread, MutexIsTakenAgainByItsThread) {
    QoMutex mutex;
    int sum = 0;
    const auto add = [&] {
        for (int i = 0; i < 10000; ++i) {
            const QoLockGuard outer(mutex);
            const QoLockGuard inner(mutex);
            ++sum;
        }
    };
    std::future<void> other = std::async(std::launch::async, add);
    add();
    other.get();
    EXPECT_EQ(sum, 20000);
}
