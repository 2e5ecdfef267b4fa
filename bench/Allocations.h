#pragma once

#include <cstddef>

// How often this program has asked for memory with `new`.
size_t AllocationCount();
