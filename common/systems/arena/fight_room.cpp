/*
 * Counts a fight's time down, and after its end lets the same timer run on below 0 until the room
 * closes.
 */
#include "common/systems/arena/fight_room.h"

#include "common/model/arithmetic.h"

namespace {

constexpr int32_t kOpenAfterEnd = 120'000;

}  // namespace

void CFightRoom::SetState(int32_t state) {
    m_state = state;
    OnState();
}

void CFightRoom::End(int32_t state) {
    m_timer = 0;
    SetState(state);
}

void CFightRoom::Tick(uint32_t elapsedMs) {
    const int32_t elapsed = Saturate(elapsedMs);
    if (IsClosed()) return;
    m_timer = Saturate(int64_t{m_timer} - elapsed);
    if (IsFighting()) {
        // Less than another tick of this length counts as up: 40 at ticks of 16 becomes 24, then
        // 8, and ends.
        if (m_timer >= elapsed) return;
        OnTimeUp();
        m_timer = 0;
        SetState(m_states.timeUp);
    } else if (m_timer < -kOpenAfterEnd) {
        Close();
    }
}
