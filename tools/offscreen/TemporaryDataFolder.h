#pragma once

#include "engine/DataFolder.h"

#include <filesystem>
#include <string>
#include <unistd.h>

namespace warren {

// An empty data folder, as on a new device. Deleted with this object.
class TemporaryDataFolder {
public:
    TemporaryDataFolder() { DataFolder::Override(_folder); }
    TemporaryDataFolder(const TemporaryDataFolder&) = delete;
    TemporaryDataFolder& operator=(const TemporaryDataFolder&) = delete;
    ~TemporaryDataFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(_folder, ignored);
    }

    const std::filesystem::path& Folder() const { return _folder; }

private:
    const std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("warren_device_" + std::to_string(getpid()));
};

} // namespace warren
