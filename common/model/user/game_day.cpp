/*
 * Turns the server's clock into numbers for days, months and weeks that can be stored and
 * compared. For day and month the clock is first set back by the given hours: when a day begins at
 * 5, 04:59 still belongs to the day before.
 */
#include "common/model/user/game_day.h"

#include <algorithm>

#include "common/world/game_host.h"
#include "qo_lib/time.h"

using qo_lib::QoTime;

namespace {

constexpr int64_t kHour = 3600;
constexpr int64_t kDay = 24 * kHour;

QoTime HoursBefore(uint32_t serverTime, int hours) {
    return QoTime(static_cast<time_t>(serverTime - hours * kHour));
}

}  // namespace

uint32_t GetNowDay(int hour) {
    return GetDayOf(GetServerTime(), hour);
}

uint32_t GetDayOf(uint32_t serverTime, int hour) {
    const QoTime moment = HoursBefore(serverTime, hour);
    // With 366 numbers for each year no two years share one, but a shorter year leaves one unused,
    // so a difference across New Year isn't always the number of days.
    return static_cast<uint32_t>((moment.year - 2013) * 366 + moment.dayOfYear);
}

uint32_t GetNowMonth(int hour) {
    return HoursBefore(GetServerTime(), hour).month;
}

bool HasDayChanged(uint32_t day, int hour) {
    return day != GetNowDay(hour) && day != GetDayOf(static_cast<uint32_t>(GetServerTime() + kDay), hour);
}

uint32_t GetNextTimeOf(int hour) {
    const QoTime now(static_cast<time_t>(GetServerTime()));
    const int day = now.hour < hour ? now.day : now.day + 1;
    return static_cast<uint32_t>(QoTime(now.year, now.month, day, hour, 0, 0).seconds);
}

uint32_t GetWeek(int days, int hours) {
    const int64_t seconds = GetServerTime() - days * kDay - hours * kHour - QoTime(2012, 1, 1, 0, 0, 0).seconds;
    return static_cast<uint32_t>(std::max<int64_t>(seconds, 0) / (7 * kDay));
}
