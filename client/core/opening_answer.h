#pragma once

#include <utility>

// For a window that opens when the server answers. An answer that comes after the player has left opens nothing.
class COpeningAnswer {
public:
    void Ask() { m_state = EState::kAsked; }
    void Leave() {
        if (m_state == EState::kAsked) m_state = EState::kLeft;
    }
    bool Come() { return std::exchange(m_state, EState::kIdle) != EState::kLeft; }  // true when it may open the window

private:
    enum class EState { kIdle, kAsked, kLeft };
    EState m_state = EState::kIdle;
};
