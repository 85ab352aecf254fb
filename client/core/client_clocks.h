#pragma once

#include <cstdint>

// The server's time as this device knows it, and the battle clock with its two pauses.
class CClientClocks {
public:
    // From now on it runs with the library's millisecond clock, whatever the player does to the phone's date.
    void SetServerTime(uint32_t seconds);
    uint32_t GetServerTime() const;

    // Pauses nest; ending one that has not begun does nothing.
    void SetSkillPause(bool on) { Count(m_skillPauses, on); }    // frames go on, but no time passes in them
    void SetBattlePause(bool on) { Count(m_battlePauses, on); }  // timers, stage and world stand still
    bool IsSkillPaused() const { return m_skillPauses > 0; }
    bool IsBattlePaused() const { return m_battlePauses > 0; }

    void StartLocal();
    uint32_t AdvanceLocal(float seconds);  // gives the milliseconds that have passed on it
    uint32_t GetLocal() const { return m_local; }

    bool IsNetworkTickDue(float seconds);  // call it once a frame; true about twenty times a second

private:
    static void Count(int& pauses, bool on);

    uint32_t m_serverTime = 0;
    uint32_t m_serverTimeStamp = 0;
    uint32_t m_local = 0;
    int m_skillPauses = 0;
    int m_battlePauses = 0;
    float m_sinceNetworkTick = 0;
};
