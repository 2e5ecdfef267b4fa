#pragma once

#include <cstddef>

namespace warren {

// How often this test program has allocated memory so far.
size_t AllocationCount();

} // namespace warren
