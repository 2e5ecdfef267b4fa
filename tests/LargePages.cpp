#include <cstddef>
#include <cstdint>
#include <sys/mman.h>

// The sanitizers call this after each allocation. It requests large memory pages, because their allocator doesn't, and
// the game allocates about 100 MB for textures at each start.
extern "C" void __sanitizer_malloc_hook(const volatile void* memory, size_t size);  // NOLINT: their name
extern "C" void __sanitizer_malloc_hook(const volatile void* memory, size_t size) { // NOLINT
    constexpr uintptr_t LargePage = 2 << 20;
    const auto start = reinterpret_cast<uintptr_t>(memory);
    const uintptr_t first = (start + LargePage - 1) / LargePage * LargePage;
    const uintptr_t end = (start + size) / LargePage * LargePage;
    if (first < end)
        madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}
