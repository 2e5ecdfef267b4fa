#pragma once

#include <cstddef>
#include <functional>

namespace warren {

// Calls `work` once with each index below the count, on all cores at once, and returns when all is done.
void ForEachInParallel(size_t count, const std::function<void(size_t)>& work);

} // namespace warren
