#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>

namespace engine {

// Calls for the engine's thread that wait, in their order, until their receiver is ready. A call never runs in the
// frame in which it was posted. Any thread may use the mailbox, which must outlive the engine. Calls that remain when
// an engine ends are sent after the next Post or Hold.
class Mailbox {
public:
    explicit Mailbox(bool held) : m_held(held) {}

    void Post(std::function<void()> call);
    void Hold(bool held);
    void Clear();

private:
    struct Letter {
        uint64_t number;
        std::function<void()> call;
    };

    void AskForDelivery();
    std::function<void()> TakeUpTo(uint64_t number);

    std::mutex m_mutex;
    std::deque<Letter> m_letters;
    uint64_t m_newest = 0;
    bool m_held;
};

}  // namespace engine
