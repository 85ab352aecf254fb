#pragma once

#include <deque>

#include "qo_lib/thread.h"

namespace qo_lib {

// First in, first out, between threads. T is a pointer type. The queue borrows its entries.
template <class T>
class QoFastQueue {
public:
    void Push(T value) {
        QoLockGuard guard(m_mutex);
        m_values.push_back(value);
    }

    T Pop() {  // null when it is empty
        QoLockGuard guard(m_mutex);
        if (m_values.empty()) return nullptr;
        T value = m_values.front();
        m_values.pop_front();
        return value;
    }

    int GetCount() const {
        QoLockGuard guard(m_mutex);
        return static_cast<int>(m_values.size());
    }

private:
    mutable QoMutex m_mutex;
    std::deque<T> m_values;
};

}  // namespace qo_lib
