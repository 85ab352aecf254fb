/*
 * Keeps a requested state aside until Update ends the current state and begins the new one, so a
 * state can request a change while it executes.
 */
#include "common/battle/ai/fsm.h"

#include <utility>

#include "qo_lib/time.h"

void CFsm::GotoState(CState& state) {
    // A request for the current state changes nothing, and leaves an earlier request for another
    // state in place.
    if (IsState(state)) return;
    if (m_next && m_next != &state) std::exchange(m_next, nullptr)->End();
    m_next = &state;
    m_previous = m_current;
    state.requestedAt = qo_lib::QoTime::Second();
}

void CFsm::Update() {
    // The request is cleared before Begin runs, so Begin can already request the next change.
    if (CState* next = std::exchange(m_next, nullptr)) {
        m_current->End();
        m_current = next;
        next->Begin();
    }
    m_current->Execute();
}

void CFsm::Restart() {
    m_current = &m_init;
    m_next = m_previous = nullptr;
}
