#pragma once

#include <cstdint>

namespace warren::Schema {

// The oldest version whose data can still be read, and the one of this program.
inline constexpr int64_t First = 50;
int64_t Latest();

// The SQL that leads to a version from the one before, and to the first one from an empty file.
const char* StepTo(int64_t version);

} // namespace warren::Schema
