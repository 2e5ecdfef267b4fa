/*
 * Starts one thread per processor core, and lets them draw indices from a shared counter until
 * none is left.
 */
#include "Parallel.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace warren {

void ForEachInParallel(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    // Declared after `next`, so that the threads are joined before the counter disappears.
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
        workers.emplace_back([&] {
            for (size_t index = next++; index < count; index = next++)
                work(index);
        });
    }
}

} // namespace warren
