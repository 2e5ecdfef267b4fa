#pragma once

#include <filesystem>

namespace warren {

// All that a server keeps, into a new folder, also while it runs: whoever copies the file itself may catch it half
// changed.
void CopyData(const std::filesystem::path& data, const std::filesystem::path& copy);

} // namespace warren
