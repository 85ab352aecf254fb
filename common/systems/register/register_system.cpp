/*
 * Builds two tables of 31 pointers to register rows, one for the current month and one for
 * newcomers, and answers from them what a player can collect. Init fills both, and Tick refills
 * the month's table when the month changes. The checks compare the player's signIn record with the
 * game day, which begins at CROSS_DAY_HOUR. Nothing here marks a reward as taken.
 */
#include "common/systems/register/register_system.h"

#include <algorithm>
#include <utility>

#include "common/data/income_tables.h"
#include "common/data/resources.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/protocol/register.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/time.h"

using qo_lib::QoTime;

QO_DEFINE_CLASS(CGsRegisterMgr, CGameSystemImp, 0)

namespace {

constexpr int kEveryMonth = 0;
constexpr int kNewcomers = 13;

// Today's date, where a new day begins at CROSS_DAY_HOUR.
QoTime Today() {
    return QoTime(static_cast<time_t>(GetServerTime()) - CROSS_DAY_HOUR * 3600);
}

// Days count from 1 and places from 0. Day 0, a day past the calendar's end and a day without a
// row all give null.
template <class Calendar>
const SRegisterInfo* EntryOf(const Calendar& calendar, int day) {
    return day >= 1 && day <= static_cast<int>(calendar.size()) ? calendar[day - 1] : nullptr;
}

// The rows of the calendar's days. The table counts without gaps.
template <class Calendar, class Visit>
void ForEachRow(const Calendar& calendar, const Visit& visit) {
    // The calendar serves only for its size here; the visitor does the writing. The walk ends at
    // the first id without a row, so rows after a gap would not be seen.
    const int days = static_cast<int>(calendar.size());
    for (uint32_t id = 1; const SRegisterInfo* row = ResFindRegisterInfo(id); ++id) {
        if (row->day >= 1 && row->day <= days) visit(*row, row->day - 1);
    }
}

}  // namespace

CGsRegisterMgr* RegisterSystem_Shared() {
    return FindSystem<CGsRegisterMgr>(kRegisterSystemName);
}

bool CGsRegisterMgr::Init(const qo_lib::QoIni&) {
    LoadData();
    m_newcomerDays = {};
    ForEachRow(m_newcomerDays, [this](const SRegisterInfo& row, int place) {
        if (row.month == kNewcomers) m_newcomerDays[place] = &row;
    });
    return true;
}

// A row for this month takes precedence over a row for every month.
void CGsRegisterMgr::LoadData() {
    const QoTime day = Today();
    m_today = GetNowDay(CROSS_DAY_HOUR);
    m_month = day.month;
    m_dayCount = GetMonthDays(day.year, day.month);
    // The old month has to go first, because rows for every month fill only empty places.
    _CleanData();
    ForEachRow(m_days, [this](const SRegisterInfo& row, int place) {
        if (row.month == m_month || (row.month == kEveryMonth && !m_days[place])) m_days[place] = &row;
    });
}

void CGsRegisterMgr::Tick(uint32_t) {
    const uint32_t today = GetNowDay(CROSS_DAY_HOUR);
    // The exchange stores the new day at once, so the month is compared only once per change of
    // day.
    if (std::exchange(m_today, today) == today) return;
    if (static_cast<int>(GetNowMonth(CROSS_DAY_HOUR)) != m_month) LoadData();
}

bool CGsRegisterMgr::CheckCanGet(const CGameUser& user) {
    // On the 5th, a count of 4 leaves the sign-in open and a count of 5 closes it.
    return user.signIn.lastDay != GetNowDay(CROSS_DAY_HOUR) && user.signIn.monthCount < Today().day;
}

// The newcomers' calendar is asked first and the month's calendar fills in where it has no row.
// With monthCount 4 and today's sign-in still open, the month's day is 5; after signing in, the
// count is 5 and the day is the same. The level must be above needVip, not equal to it. When only
// the level is missing, the result is false but entry stays set.
bool CGsRegisterMgr::CheckCanGetVip(const CGameUser& user, const SRegisterInfo*& entry, bool checkVipLevel) const {
    entry = nullptr;
    if (user.signIn.vipRewardTaken) return false;
    const int comes = CheckCanGet(user) ? 1 : 0;  // today's own sign-in is still to come
    const int day = user.signIn.monthCount + comes;
    if (day == 0) return false;
    entry = EntryOf(m_newcomerDays, Saturate(int64_t{user.signIn.vipCalendarDay} + comes));
    if (!entry) entry = EntryOf(m_days, day);
    return entry && (!checkVipLevel || user.GetVipLevel() > entry->needVip);
}

const SRegisterInfo* CGsRegisterMgr::FindShown(const CGameUser& user, int place) const {
    // Lines the newcomers' calendar up with the month's count. With vipCalendarDay 6 and
    // monthCount 2, place 2 shows newcomer day 7, the same day that CheckCanGetVip picks for the
    // next sign-in.
    const int64_t ahead = int64_t{user.signIn.vipCalendarDay} - user.signIn.monthCount;
    const SRegisterInfo* newcomers = EntryOf(m_newcomerDays, Saturate(place + std::max<int64_t>(ahead, 0) + 1));
    return newcomers ? newcomers : EntryOf(m_days, Saturate(int64_t{place} + 1));
}

bool CGsRegisterMgr::_SerializeInfo(qo_lib::QoPacket& packet, CGameUser& user) {
    // The same code reads and writes, so the order of the fields is the format for both sides.
    auto record = user.signIn;
    packet << record.lastDay << record.monthCount << record.vipRewardTaken << record.vipCalendarDay;
    if (packet.IsError()) return false;
    user.signIn = record;
    return true;
}
