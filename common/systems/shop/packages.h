#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "common/world/wire.h"

// A gift package as the server offers it.
struct SPackageInfo {
    uint32_t id = 0;
    uint32_t stock = 0;  // the number left for all players together
    uint32_t price = 0;  // of one item, in diamonds
    uint32_t itemId = 0;
    uint32_t itemCount = 0;
    uint32_t limit = 0;  // purchases for each player

    int64_t FullPrice() const {  // the numbers come from outside and may be very large
        return static_cast<int64_t>(std::min<uint64_t>(uint64_t{price} * itemCount, INT64_MAX));
    }
};

// What the package shop offers. While it is closed it offers nothing.
struct SPackageList {
    static constexpr uint8_t kClosed = 1;

    bool IsClosed() const { return state == kClosed; }
    bool Serialize(qo_lib::QoPacket& packet);

    uint8_t state = kClosed;
    uint32_t startTime = 0;  // of the next sale, while it is closed
    uint32_t version = 0;
    uint32_t endTime = 0;  // of this sale
    std::vector<SPackageInfo> packages;
};
