/*
 * Replaces the global new and delete by malloc and free; the throwing new calls the nothrow one,
 * the only place that counts, so no allocation counts twice.
 */
#include "bench/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> g_count{0};

size_t AllocationCount() {
    return g_count;
}

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++g_count;
    return std::malloc(size);
}

void* operator new(size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
