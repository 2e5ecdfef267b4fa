/*
 * Maps a whole file into memory for reading; the mapping lasts until the last shared pointer to it
 * is gone.
 */
#include "engine/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

namespace warren {

std::shared_ptr<const MappedFile> MappedFile::Open(const std::filesystem::path& path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return nullptr;
    const off_t size = ::lseek(file, 0, SEEK_END);
    // mmap refuses a length of 0, so an empty file fails here, as does a size of -1 from lseek.
    void* bytes = size > 0 ? ::mmap(nullptr, static_cast<size_t>(size), PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    ::close(file);
    if (bytes == MAP_FAILED)
        return nullptr;
    return std::shared_ptr<const MappedFile>(
        new MappedFile({static_cast<const char*>(bytes), static_cast<size_t>(size)}));
}

MappedFile::~MappedFile() {
    ::munmap(const_cast<char*>(_bytes.data()), _bytes.size());
}

} // namespace warren
