#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

uint32_t IP2DW(const std::string& dotted);  // 0 unless it has four parts
std::string DW2IP(uint32_t address);
void DW2IP(uint32_t address, char* buffer, size_t size);
