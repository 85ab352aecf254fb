#pragma once

#include <cstdint>

// The number of the server's day, when a day begins at the given hour. Daily limits pass CROSS_DAY_HOUR.
uint32_t GetNowDay(int hour);
uint32_t GetDayOf(uint32_t serverTime, int hour);  // the same for another moment
uint32_t GetNowMonth(int hour);                    // of that day, 1 to 12

// Whether that day is another than today. A clock that is set back by up to a day doesn't begin the day before again.
bool HasDayChanged(uint32_t day, int hour);

uint32_t GetNextTimeOf(int hour);  // the server time at which its clock next reaches that hour

// Whole weeks since 1 January 2012, when a week begins this many days and hours after Sunday midnight.
uint32_t GetWeek(int days, int hours);
