#pragma once

#include <array>

#include "common/world/game_system.h"

class CGameUser;
struct SRegisterInfo;

// The game system "register": a reward for each day on which the player signs in, and an additional one for VIP
// players.
//
// The month's calendar comes from register.csv, whose rows belong to the table. A player's first sign-ins use a
// separate calendar for newcomers, whatever the date is. The player's record is CGameUser::signIn. Only the server
// changes it, and the change of day clears what is over.
class CGsRegisterMgr : public CGameSystemImp {
    QO_CLASS(CGsRegisterMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Tick(uint32_t elapsedMs) override;  // begins the new month's calendar

    // Once a day, until the month's count has caught up with the date.
    static bool CheckCanGet(const CGameUser& user);
    // Also finds the row whose VIP reward it is. Without the check of the level it tells whether the player can still
    // get it today.
    bool CheckCanGetVip(const CGameUser& user, const SRegisterInfo*& entry, bool checkVipLevel) const;

    int GetDayCount() const { return m_dayCount; }  // of the calendar's month
    // What the calendar shows this player at a place, counted from 0; null for none.
    const SRegisterInfo* FindShown(const CGameUser& user, int place) const;

    // When reading fails, the player's record stays unchanged.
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
