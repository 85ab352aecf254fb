/*
 * Queues numbered calls under a mutex and posts a main-thread task that takes them out one by one,
 * so the lock is free while a call runs and the call may use the mailbox itself.
 */
#include "engine/services/mailbox.h"

#include "engine/services/main_thread.h"

namespace engine {

void Mailbox::Post(std::function<void()> call) {
    const std::lock_guard lock(m_mutex);
    m_letters.push_back({++m_newest, std::move(call)});
    AskForDelivery();
}

void Mailbox::Hold(bool held) {
    const std::lock_guard lock(m_mutex);
    m_held = held;
    AskForDelivery();
}

void Mailbox::Clear() {
    const std::lock_guard lock(m_mutex);
    m_letters.clear();
}

void Mailbox::AskForDelivery() {
    if (m_held || m_letters.empty()) return;
    // If letters 1 to 3 wait and letter 1 posts a fourth, this delivery still ends after 3.
    PostToMainThread([this, last = m_newest] {
        while (const std::function<void()> call = TakeUpTo(last)) call();
    });
}

std::function<void()> Mailbox::TakeUpTo(uint64_t number) {
    const std::lock_guard lock(m_mutex);
    if (m_held || m_letters.empty() || m_letters.front().number > number) return {};
    std::function<void()> call = std::move(m_letters.front().call);
    m_letters.pop_front();
    return call;
}

}  // namespace engine
