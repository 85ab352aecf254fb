#pragma once

#include <cstdint>

// The number of the server's day, where a day begins at that hour. Daily limits pass CROSS_DAY_HOUR.
uint32_t GetNowDay(int hour);
uint32_t GetDayOf(uint32_t serverTime, int hour);  // the same for another moment
uint32_t GetNowMonth(int hour);                    // of that day, 1 to 12

uint32_t GetNextTimeOf(int hour);  // when the server's clock strikes that hour next, in its seconds

// Whole weeks since 1 January 2012, where a week begins that many days and hours after Sunday midnight.
uint32_t GetWeek(int days, int hours);
