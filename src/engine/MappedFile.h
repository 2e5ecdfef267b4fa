#pragma once

#include <filesystem>
#include <memory>
#include <string_view>

namespace warren {

// A file mapped into memory, read-only. Use it only for files that are replaced as a whole, never changed in place.
class MappedFile {
public:
    // Null if the file is empty or can't be read.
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
