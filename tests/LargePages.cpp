#include <cstddef>
#include <cstdint>
#include <sys/mman.h>

// The sanitisers call it after each allocation. Their allocator knows no large pages, and a start of the game takes a
// hundred megabytes for its pictures.
extern "C" void __sanitizer_malloc_hook(const volatile void* memory, size_t size);  // NOLINT: their name
extern "C" void __sanitizer_malloc_hook(const volatile void* memory, size_t size) { // NOLINT
    constexpr uintptr_t LargePage = 2 << 20;
    const auto start = reinterpret_cast<uintptr_t>(memory);
    const uintptr_t first = (start + LargePage - 1) / LargePage * LargePage;
    const uintptr_t end = (start + size) / LargePage * LargePage;
    if (first < end)
        madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}
