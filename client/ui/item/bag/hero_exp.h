#pragma once

#include <cstdint>

void FeedHeroes(uint32_t itemId);  // asks which heroes get the pieces of an experience item
