#include "tests/support/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

// Replaces the heap of every test program that asks for the count.

namespace {
std::atomic<long> count = 0;
}

long allocationCount() { return count; }

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++count;
    return std::malloc(size ? size : 1);
}
void* operator new(std::size_t size) {
    if (void* room = operator new(size, std::nothrow)) return room;
    throw std::bad_alloc();
}
void operator delete(void* room) noexcept { std::free(room); }
void operator delete(void* room, std::size_t) noexcept { std::free(room); }
