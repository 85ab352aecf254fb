/*
 * Converts IPv4 addresses between dotted text and a number with the first part in the highest
 * byte.
 */
#include "common/world/ip_address.h"

#include <cstdio>
#include <vector>

#include "qo_lib/util.h"

uint32_t IP2DW(const std::string& dotted) {
    std::vector<int> parts;
    qo_lib::SplitString(dotted, parts, ".", true);
    if (parts.size() != 4) return 0;
    uint32_t address = 0;
    for (const int part : parts) address = address << 8 | static_cast<uint8_t>(part);
    return address;
}

std::string DW2IP(uint32_t address) {
    char text[sizeof("255.255.255.255")];
    DW2IP(address, text, sizeof(text));
    return text;
}

void DW2IP(uint32_t address, char* buffer, size_t size) {
    std::snprintf(buffer, size, "%u.%u.%u.%u", address >> 24, address >> 16 & 255, address >> 8 & 255, address & 255);
}
