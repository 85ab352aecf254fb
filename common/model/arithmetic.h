#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

// The rules calculate with 32 bits, and tables and servers may give any number. Sums wrap, and conversions saturate.

constexpr int32_t WrapAdd(int32_t a, int32_t b) {
    return static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
}
constexpr int32_t WrapSub(int32_t a, int32_t b) {
    return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
}

constexpr int32_t Saturate(int64_t value) {
    return static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
}

constexpr int32_t Negate(int32_t value) {
    return Saturate(-int64_t{value});
}

// Lowers "held" by the amount, but not below 0, and returns how much was taken.
constexpr int32_t TakeUpTo(int32_t& held, int32_t amount) {
    const int32_t taken = std::max(std::min(held, amount), 0);
    held -= taken;
    return taken;
}

// Toward zero and kept within the range. 0 for not-a-number.
constexpr int32_t Truncate(double value) {
    using Limits = std::numeric_limits<int32_t>;
    if (value >= Limits::max()) return Limits::max();
    if (value > Limits::min()) return static_cast<int32_t>(value);
    return value < 0 ? Limits::min() : 0;
}
