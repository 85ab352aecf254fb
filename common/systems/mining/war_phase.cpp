/*
 * Works out from the server's clock which phase the weekly war is in and how many seconds remain
 * of it. The settings give minutes of the day and should rise from closing to start to end.
 */
#include "common/systems/mining/war_phase.h"

#include "common/data/resources.h"
#include "qo_lib/ini.h"
#include "qo_lib/time.h"

SWarStep GetWarStep(uint32_t serverTime) {
    constexpr int kMinute = 60;
    constexpr int kDay = 24 * 3600;
    constexpr int kDays = 7;
    const qo_lib::QoTime now(static_cast<time_t>(serverTime));
    const int second = now.hour * 3600 + now.minute * kMinute + now.second;
    const int warDay = GetSpecialSetting("mining", "familyFightDay");
    const int closes = static_cast<int>(GetSpecialSetting("mining", "familyFightBeforeTime")) * kMinute;
    const int begins = static_cast<int>(GetSpecialSetting("mining", "familyFightStartTime")) * kMinute;
    const int ends = static_cast<int>(GetSpecialSetting("mining", "familyFightEndTime")) * kMinute;

    // Adding 7 avoids a negative remainder: war day 1 seen from day 5 gives 3.
    const int daysLeft = (warDay - now.weekday + kDays) % kDays;
    int untilClosed = daysLeft * kDay + closes - second;
    if (daysLeft == 0) {
        if (second >= closes && second < begins) return {kWarPreparing, static_cast<uint32_t>(begins - second)};
        if (second >= begins && second < ends) return {kWarFighting, static_cast<uint32_t>(ends - second)};
        // This week's closing has passed: closing at 72000, seen from second 79200, gives -7200 +
        // 604800 = 597600.
        if (second >= ends) untilClosed += kDays * kDay;
    }
    return {kWarApplying, static_cast<uint32_t>(untilClosed)};
}
