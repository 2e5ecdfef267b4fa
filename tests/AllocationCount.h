#pragma once

#include <cstddef>

namespace warren {

// How often this program has allocated memory so far.
size_t AllocationCount();

} // namespace warren
