#include "qo_lib/time.h"

#include <sys/time.h>

#include <cstdio>

namespace qo_lib {
namespace {

constexpr const char* kMomentFormat = "%d-%02d-%02d %02d:%02d:%02d";

// Continues while the phone sleeps, and isn't affected when somebody changes the wall clock.
uint64_t MachineMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<uint64_t>(now.tv_sec) * 1000 + static_cast<uint64_t>(now.tv_nsec) / 1000000;
}

uint32_t MachineSeconds() {
    return static_cast<uint32_t>(time(nullptr));
}

std::atomic<uint64_t (*)()> g_source{&MachineMilliseconds};
std::atomic<uint32_t (*)()> g_wallSource{&MachineSeconds};

// The source's value when the clock was at 0.
std::atomic<uint64_t>& SourceStart() {
    static std::atomic<uint64_t> start{g_source.load()()};
    return start;
}

bool BreakDown(time_t moment, tm& local) {
    return localtime_r(&moment, &local) != nullptr;
}

using MomentText = char[64];

const char* FormatMoment(time_t moment, MomentText& text) {
    tm local{};
    if (!BreakDown(moment, local)) return "unknown";
    std::snprintf(text, sizeof(text), kMomentFormat, local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                  local.tm_hour, local.tm_min, local.tm_sec);
    return text;
}

}  // namespace

std::atomic<uint32_t> QoTime::nowMSecond{0};
std::atomic<uint32_t> QoTime::nowSecond{0};

void QoTime::SetSource(uint64_t (*milliseconds)()) {
    const uint32_t now = Milliseconds();
    g_source = milliseconds ? milliseconds : &MachineMilliseconds;
    SourceStart() = g_source.load()() - now;
}

void QoTime::SetWallSource(uint32_t (*secondsSince1970)()) {
    g_wallSource = secondsSince1970 ? secondsSince1970 : &MachineSeconds;
    Milliseconds();
}

uint32_t QoTime::Milliseconds() {
    const uint64_t start = SourceStart();
    const uint32_t now = static_cast<uint32_t>(g_source.load()() - start);
    nowMSecond = now;
    nowSecond = g_wallSource.load()();
    return now;
}

uint32_t QoTime::Second() {
    Milliseconds();
    return nowSecond;
}

const char* QoTime::Now() {
    static MomentText text;
    return FormatMoment(time(nullptr), text);
}

const char* QoTime::SecondString(time_t second) {
    static MomentText text;
    return FormatMoment(second, text);
}

const char* QoTime::NowDay() {
    static MomentText text;
    tm local{};
    if (!BreakDown(time(nullptr), local)) return "unknown";
    std::snprintf(text, sizeof(text), "%d-%02d-%02d", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday);
    return text;
}

void QoTime::Now(int& year, int& month, int& weekday, int& day, int& hour, int& minute, int& second, int& millisecond) {
    timeval now{};
    gettimeofday(&now, nullptr);
    const QoTime local(now.tv_sec);
    year = local.year;
    month = local.month;
    weekday = local.weekday;
    day = local.day;
    hour = local.hour;
    minute = local.minute;
    second = local.second;
    millisecond = static_cast<int>(now.tv_usec / 1000);
}

int QoTime::GetSecond24() {
    const QoTime now;
    return now.hour * 3600 + now.minute * 60 + now.second;
}

QoTime::QoTime() {
    Fill(g_wallSource.load()());
}

QoTime::QoTime(time_t moment) {
    Fill(moment);
}

QoTime::QoTime(const char* text) {
    int y = 0, mon = 0, d = 0, h = 0, min = 0, s = 0;
    if (text) std::sscanf(text, "%4d-%02d-%02d %02d:%02d:%02d", &y, &mon, &d, &h, &min, &s);
    Set(y, mon, d, h, min, s);
}

QoTime::QoTime(int y, int mon, int d, int h, int min, int s) {
    Set(y, mon, d, h, min, s);
}

time_t QoTime::Set(int y, int mon, int d, int h, int min, int s) {
    tm local{};
    local.tm_year = y - 1900;
    local.tm_mon = mon - 1;
    local.tm_mday = d;
    local.tm_hour = h;
    local.tm_min = min;
    local.tm_sec = s;
    local.tm_isdst = -1;
    Fill(mktime(&local));
    return seconds;
}

void QoTime::Fill(time_t moment) {
    tm local{};
    if (!BreakDown(moment, local)) local = tm{};
    year = local.tm_year + 1900;
    month = local.tm_mon + 1;
    weekday = local.tm_wday;
    day = local.tm_mday;
    hour = local.tm_hour;
    minute = local.tm_min;
    second = local.tm_sec;
    dayOfYear = local.tm_yday;
    seconds = moment;
}

}  // namespace qo_lib
