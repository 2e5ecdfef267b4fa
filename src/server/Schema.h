#pragma once

#include <cstdint>

namespace warren::Schema {

// The oldest version of the data that can still be read. Latest() is the version that this program uses.
inline constexpr int64_t First = 50;
int64_t Latest();

// The SQL that converts data from the previous version to this one. For the oldest version, it creates the tables.
const char* StepTo(int64_t version);

} // namespace warren::Schema
