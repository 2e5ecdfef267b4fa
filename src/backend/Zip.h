#pragma once

#include "engine/Result.h"

#include <cstddef>
#include <functional>
#include <map>
#include <string>
#include <string_view>

// Archives as every system makes them.
namespace warren::Zip {

using Files = std::map<std::string, std::string, std::less<>>; // content by name

// Refuses what is damaged, and what would unfold to more than `mostBytes`. The names are a stranger's.
Result<Files> Unpack(std::string_view archive, size_t mostBytes);

// Stores the files as they are.
Result<std::string> Pack(const Files& files);

} // namespace warren::Zip
