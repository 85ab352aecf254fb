#pragma once

#include <cstdint>

// The clock of a fight on the servers, in any mode: it ends the fight when its time is up, and
// closes the room two minutes after the end. Each mode has its own numbers for the states.
//
//     class LBSFightRoom : public CFightRoom {
//         LBSFightRoom() : CFightRoom({1, 2, 4, 3}) {}
//         void OnState() override { Broadcast(EV_LBSFightRoomState, this, GetState()); }
//         void OnTimeUp() override { ... }  // decides what that means; the state follows
//     };
//
// A client's room isn't ticked: it only holds what the server has sent.
class CFightRoom {
public:
    struct SStates {
        int32_t fighting;
        int32_t decided;
        int32_t timeUp;
        int32_t closed;
    };

    CFightRoom(const SStates& states, int32_t lengthMs) : CFightRoom(states, lengthMs, states.fighting) {}
    CFightRoom(const SStates& states, int32_t lengthMs,
               int32_t firstState)  // for a mode that begins in a state of its own
        : m_states(states), m_state(firstState), m_timer(lengthMs) {}
    virtual ~CFightRoom() = default;

    void Tick(uint32_t elapsedMs);

    int32_t GetState() const { return m_state; }
    int32_t GetTimer() const { return m_timer; }  // milliseconds; below 0 after the end
    bool IsFighting() const { return m_state == m_states.fighting; }
    bool IsClosed() const { return m_state == m_states.closed; }

protected:
    void SetState(int32_t state);
    void Decide() { End(m_states.decided); }
    void End(int32_t state);  // the fight is over: the time counts from now on
    void Close() { SetState(m_states.closed); }

    virtual void OnState() = 0;
    virtual void OnTimeUp() = 0;

private:
    const SStates m_states;
    int32_t m_state;
    int32_t m_timer;
};
