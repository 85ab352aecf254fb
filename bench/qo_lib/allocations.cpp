/*
 * Replaces the program's global operator new and delete to count allocations; memory comes from
 * malloc, so both forms of delete must use free.
 */
#include "allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> g_count{0};

size_t AllocationCount() {
    return g_count;
}

void* operator new(size_t size) {
    ++g_count;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
