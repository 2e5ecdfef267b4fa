#pragma once

#include <cstddef>
#include <functional>

namespace warren {

// Calls `work` for each index below `count`, on all processor cores. Returns when all calls have returned.
void ForEachInParallel(size_t count, const std::function<void(size_t)>& work);

} // namespace warren
