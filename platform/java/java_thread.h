#pragma once

namespace platform {

// Makes the calling thread known to the Java VM under a name while this object exists. It must be destroyed on the same
// thread. It does nothing without a VM, or when the VM knows the thread already.
class JavaThread {
public:
    explicit JavaThread(const char* name);
    ~JavaThread();
    JavaThread(const JavaThread&) = delete;
    JavaThread& operator=(const JavaThread&) = delete;

private:
    bool m_attached = false;
};

}  // namespace platform
