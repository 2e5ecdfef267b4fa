#pragma once

#include <span>

namespace warren::Schema {

// The SQL that leads from one version of the tables to the next, beginning with an empty file.
std::span<const char* const> Steps();

} // namespace warren::Schema
