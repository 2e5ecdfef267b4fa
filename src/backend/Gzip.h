#pragma once

#include "engine/Result.h"

#include <cstddef>
#include <string>
#include <string_view>

namespace warren::Gzip {

// Returns a single gzip stream (RFC 1952).
std::string Compress(std::string_view bytes);

// The uncompressed size that the stream claims. It may be wrong.
size_t ClaimedSize(std::string_view bytes);

// Empty input gives an empty result. Fails if the stream is damaged or truncated, or exceeds `mostBytes` when
// uncompressed.
Result<std::string> Decompress(std::string_view bytes, size_t mostBytes);

} // namespace warren::Gzip
