/*
 * Picks one of three language texts by how much time is left, and fills it with whole units,
 * rounded down.
 */
#include "client/ui/kit/time_left.h"

#include "common/data/language.h"

std::string TimeLeftText(uint32_t seconds) {
    constexpr uint32_t kMinute = 60;
    constexpr uint32_t kHour = 60 * kMinute;
    constexpr uint32_t kDay = 24 * kHour;
    if (seconds <= kMinute) return LanStringFind("UI_FAMILY_TEXT_TIME3");
    // Exactly one day still counts in hours: 86400 gives 24 and 0, while 190800 gives 2 and 5.
    if (seconds > kDay) {
        return FormatText(LanStringFind("UI_FAMILY_TEXT_TIME1"), seconds / kDay, seconds % kDay / kHour);
    }
    return FormatText(LanStringFind("UI_FAMILY_TEXT_TIME2"), seconds / kHour, seconds % kHour / kMinute);
}
