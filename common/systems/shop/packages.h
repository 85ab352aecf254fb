#pragma once

#include <cstdint>
#include <vector>

#include "common/world/wire.h"

// A gift package as the server offers it.
struct SPackageInfo {
    uint32_t id = 0;
    uint32_t onSale = 0;  // 0 when its sale has ended
    uint32_t price = 0;   // of one item, in diamonds
    uint32_t itemId = 0;
    uint32_t itemCount = 0;
    uint32_t limit = 0;  // purchases for each player

    int64_t FullPrice() const { return int64_t{price} * itemCount; }
};

// What the package shop offers. While it is closed it offers nothing.
struct SPackageList {
    static constexpr uint8_t kClosed = 1;

    bool IsClosed() const { return state == kClosed; }
    bool Serialize(qo_lib::QoPacket& packet);

    uint8_t state = kClosed;
    uint32_t closedValue = 0;  // the server's own; the client only carries it
    uint32_t version = 0;
    uint32_t value = 0;
    std::vector<SPackageInfo> packages;
};
