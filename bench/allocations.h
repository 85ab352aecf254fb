#pragma once

#include <cstddef>

// How often the program has allocated memory.
size_t AllocationCount();
