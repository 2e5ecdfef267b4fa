#pragma once

#include <filesystem>

namespace warren {

// Copies all data of a server into a new folder, even while the server runs. Copying the database file itself could
// catch it in the middle of a change.
void CopyData(const std::filesystem::path& data, const std::filesystem::path& copy);

} // namespace warren
