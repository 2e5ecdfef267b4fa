/*
 * Replaces the global new and delete with versions based on malloc and free, and counts the calls
 * of new, including those that fail.
 */
#include "AllocationCount.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace {

std::atomic<size_t> count;

} // namespace

size_t warren::AllocationCount() {
    return count;
}

#if !__has_feature(thread_sanitizer) // the thread sanitizer replaces these functions itself
void* operator new(size_t size) {
    ++count;
    // malloc(0) may return null, which would look like exhausted memory, so zero becomes one byte.
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++count;
    return std::malloc(size ? size : 1);
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
#endif
