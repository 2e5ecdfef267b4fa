/*
 * Gives a test a folder of its own for as long as the object lives.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace warren {

// Creates an empty folder. The destructor deletes it with its content.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string name = std::filesystem::temp_directory_path() / "warren-test-XXXXXX";
        // Replaces the X letters in place, so name holds the real path afterwards.
        if (!::mkdtemp(name.data()))
            throw std::runtime_error("cannot make " + name);
        _path = name;
    }
    // A copy would delete the same folder twice.
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder() {
        // With an error code, a failed deletion does not throw from the destructor.
        std::error_code ignored;
        std::filesystem::remove_all(_path, ignored);
    }

    const std::filesystem::path& Path() const { return _path; }

private:
    std::filesystem::path _path;
};

} // namespace warren
