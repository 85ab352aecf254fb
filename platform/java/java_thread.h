#pragma once

namespace platform {

// Makes the calling thread known to the Java VM under a name, for as long as it lives; it ends on the same thread.
// It does nothing without a VM, and leaves a thread alone that the VM knows already.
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
