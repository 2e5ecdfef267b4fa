#pragma once

#include "engine/Result.h"

#include <cstddef>
#include <functional>
#include <map>
#include <string>
#include <string_view>

// Reads and writes ordinary zip archives.
namespace warren::Zip {

using Files = std::map<std::string, std::string, std::less<>>; // content by name

// Fails if the archive is damaged, or exceeds `mostBytes` when uncompressed. The file names are untrusted.
Result<Files> Unpack(std::string_view archive, size_t mostBytes);

// Stores the files without compression.
Result<std::string> Pack(const Files& files);

} // namespace warren::Zip
