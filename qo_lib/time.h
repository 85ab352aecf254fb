#pragma once

#include <atomic>
#include <cstdint>
#include <ctime>

namespace qo_lib {

// A local date and time, together with the library's clock.
//
// The clock counts milliseconds from its first use and never goes backwards, whatever happens to
// the wall clock. Milliseconds() and Second() update it; the main loop does so once a tick, and
// code that only needs the time of the tick reads nowMSecond and nowSecond. Compare two values of the
// millisecond clock with Elapsed, because it wraps after 49 days.
class QoTime {
public:
    static uint32_t Milliseconds();
    static uint32_t Second();  // since 1970
    static std::atomic<uint32_t> nowMSecond;
    static std::atomic<uint32_t> nowSecond;

    // Replaces the source of the millisecond clock, so that a test can let hours pass. Null restores the machine's
    // clock. The source may start at any value; the clock continues from its current one.
    static void SetSource(uint64_t (*milliseconds)());
    static void SetWallSource(uint32_t (*secondsSince1970)());  // the same for Second and the current date

    // Milliseconds from one moment to a later one. 0 when "later" isn't later.
    static uint32_t Elapsed(uint32_t from, uint32_t to) {
        const int32_t difference = static_cast<int32_t>(to - from);
        return difference > 0 ? static_cast<uint32_t>(difference) : 0;
    }
    static bool IsReached(uint32_t deadline, uint32_t now) { return static_cast<int32_t>(now - deadline) >= 0; }

    // Texts in buffers that the next call of the same function overwrites. "unknown" for a moment without a date.
    static const char* Now();     // "2014-03-05 07:08:09"
    static const char* NowDay();  // "2014-03-05"
    static const char* SecondString(time_t second);
    static void Now(int& year, int& month, int& weekday, int& day, int& hour, int& minute, int& second,
                    int& millisecond);
    static int GetSecond24();  // since local midnight

    QoTime();
    explicit QoTime(time_t second);
    explicit QoTime(const char* text);  // "2014-03-05 07:08:09"
    QoTime(int year, int month, int day, int hour, int minute, int second);
    time_t Set(int year, int month, int day, int hour, int minute, int second);

    int year = 0;
    int month = 0;    // 1 to 12
    int weekday = 0;  // 0 is Sunday
    int day = 0;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int dayOfYear = 0;   // 0 to 365
    time_t seconds = 0;  // since 1970

private:
    void Fill(time_t moment);
};

}  // namespace qo_lib
