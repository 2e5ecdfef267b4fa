#pragma once

#include "engine/Result.h"

#include <cstddef>
#include <string>
#include <string_view>

namespace warren::Gzip {

// One gzip stream (RFC 1952).
std::string Compress(std::string_view bytes);

// What it unfolds to by its own account, which may be a lie.
size_t ToldSize(std::string_view bytes);

// No bytes give no bytes. Refuses what is damaged, what is cut off, and what would unfold to more than `mostBytes`.
Result<std::string> Decompress(std::string_view bytes, size_t mostBytes);

} // namespace warren::Gzip
