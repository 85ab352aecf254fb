#pragma once

#include <cstdint>

void SynthesiseChips(uint32_t chipId);  // asks how many whole pieces to make of these fragments
