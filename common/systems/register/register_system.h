#pragma once

#include <array>

#include "common/world/game_system.h"

class CGameUser;
struct SRegisterInfo;

// The game system "register": a reward for each day on which the player signs in, and one more for a VIP player.
//
// The month's calendar is made of register.csv, whose rows stay the table's. A player's first sign-ins follow a
// calendar of their own, the newcomers', whatever the date. His record lies in CGameUser::signIn; only the server
// changes it, and the day's change clears what is over.
class CGsRegisterMgr : public CGameSystemImp {
    QO_CLASS(CGsRegisterMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override;  // begins the new month's calendar

    // Once a day, until the month's count has caught up with the date.
    static bool CheckCanGet(const CGameUser& user);
    // Also finds the row whose VIP reward it is. Without the level's check it says whether that is still to be had
    // today.
    bool CheckCanGetVip(const CGameUser& user, const SRegisterInfo*& entry, bool checkVipLevel) const;

    int GetDayCount() const { return m_dayCount; }  // of the calendar's month
    // What the calendar shows this player at a place, counted from 0; null for none.
    const SRegisterInfo* FindShown(const CGameUser& user, int place) const;

    // After a failed reading the player's record is as it was.
    static bool _SerializeInfo(qo_lib::QoPacket& packet, CGameUser& user);

protected:
    void LoadData();

private:
    using Calendar = std::array<const SRegisterInfo*, 31>;

    void _CleanData() { m_days = {}; }

    uint32_t m_today = 0;
    int m_month = 0;
    int m_dayCount = 0;
    Calendar m_days{};
    Calendar m_newcomerDays{};
};

CGsRegisterMgr* RegisterSystem_Shared();  // null without a world
