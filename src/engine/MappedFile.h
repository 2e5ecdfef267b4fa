#pragma once

#include <filesystem>
#include <memory>
#include <string_view>

namespace warren {

// A large file that is read where it lies in the system's memory, without a copy of one's own. It must be one that is
// replaced and never changed.
class MappedFile {
public:
    // Null when it can't be read.
    static std::shared_ptr<const MappedFile> Open(const std::filesystem::path& path);
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;
    ~MappedFile();

    std::string_view Bytes() const { return _bytes; }

private:
    explicit MappedFile(std::string_view bytes) : _bytes(bytes) {}

    std::string_view _bytes;
};

} // namespace warren
