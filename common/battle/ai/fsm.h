#pragma once

#include <cstdint>

// One state of a machine.
class CState {
public:
    explicit CState(const char* stateName) : name(stateName) {}
    virtual ~CState() = default;

    virtual void Begin() = 0;
    virtual void Execute() = 0;
    virtual void End() = 0;

    const char* const name;
    uint32_t requestedAt = 0;  // seconds since 1970
};

// A state made of its owner's member functions. Those for its beginning and its end may be null.
template <class T>
class CStateTm : public CState {
public:
    using Operation = void (T::*)();

    CStateTm(const char* stateName, T* owner, Operation execute, Operation begin = nullptr, Operation end = nullptr)
        : CState(stateName), m_owner(owner), m_execute(execute), m_begin(begin), m_end(end) {}

    void Begin() override { Call(m_begin); }
    void Execute() override { Call(m_execute); }
    void End() override { Call(m_end); }

private:
    void Call(Operation operation) {
        if (operation) (m_owner->*operation)();
    }

    T* const m_owner;
    const Operation m_execute;
    const Operation m_begin;
    const Operation m_end;
};

// A state machine that starts in its own state "init". The derived class owns the other states.
//
// A change can be requested at any time, and happens at the next Update.
class CFsm {
public:
    CFsm() = default;
    CFsm(const CFsm&) = delete;
    CFsm& operator=(const CFsm&) = delete;
    virtual ~CFsm() = default;

    void GotoState(CState& state);  // calls End on a state that was requested earlier and hasn't begun
    void Update();
    virtual void Exit() {}

    bool IsState(const CState& state) const { return m_current == &state; }
    const CState& GetState() const { return *m_current; }
    const CState* GetNextState() const { return m_next; }
    const CState* GetPreviousState() const { return m_previous; }

protected:
    virtual void ExecuteStateInit() {}
    void Restart();  // back to "init", without ending anything

private:
    CStateTm<CFsm> m_init{"init", this, &CFsm::ExecuteStateInit};
    CState* m_current = &m_init;
    CState* m_next = nullptr;
    CState* m_previous = nullptr;
};
