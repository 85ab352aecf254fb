#pragma once

#include <mutex>
#include <utility>
#include <vector>

namespace engine {

// A queue that any thread may post to. The engine's thread takes the entries in the order of posting.
template <class T>
class Inbox {
public:
    void Post(T item) {
        const std::lock_guard lock(m_mutex);
        m_items.push_back(std::move(item));
    }

    std::vector<T> TakeAll() {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_items, {});
    }

private:
    std::mutex m_mutex;
    std::vector<T> m_items;
};

}  // namespace engine
