#pragma once

#include <atomic>

namespace qo_lib {

// Base of objects that are shared by counting references: frames, large buffers.
//
// The creator holds the first reference. The object deletes itself with the last Release.
class QoRefBase {
public:
    QoRefBase() = default;
    QoRefBase(const QoRefBase&) = delete;
    QoRefBase& operator=(const QoRefBase&) = delete;
    virtual ~QoRefBase() = default;

    virtual void AddRef();
    virtual void Release();
    virtual int GetRef() const { return m_references; }

private:
    std::atomic<int> m_references{1};
};

}  // namespace qo_lib
