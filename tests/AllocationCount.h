#pragma once

#include <cstddef>

namespace warren {

// The number of memory allocations in this program so far.
size_t AllocationCount();

} // namespace warren
