/*
 * Turns zip bytes into a map of names and contents, and such a map into zip bytes, using libzip on
 * memory buffers instead of files. Both directions open an archive through a reference-counted
 * source, with owners that release everything on an early return. Unpack checks the counts and
 * sizes that the archive declares before it reads any content. Pack writes the archive into a
 * growing buffer, which can only be read once the archive is closed.
 */
#include "backend/Zip.h"

#include <memory>
#include <utility>
#include <zip.h>

namespace warren::Zip {

namespace {

constexpr zip_int64_t MostFiles = 10'000;

struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
    void operator()(zip_source_t* source) const { zip_source_free(source); }
};
using Archive = std::unique_ptr<zip_t, Discard>;
using Source = std::unique_ptr<zip_source_t, Discard>;

// The data behind the source must stay valid as long as the archive.
Archive Open(const Source& source, int flags) {
    Archive archive(source ? zip_open_from_source(source.get(), flags, nullptr) : nullptr);
    if (archive)
        zip_source_keep(source.get()); // the archive and the caller each release it once
    return archive;
}

bool ReadFile(zip_t& archive, zip_uint64_t index, size_t size, std::string& content) {
    const std::unique_ptr<zip_file_t, Discard> file(zip_fopen_index(&archive, index, 0));
    content.resize(size);
    // A short read counts as damage, so content never passes on with a tail of zeros from the
    // resize.
    return file && zip_fread(file.get(), content.data(), size) == static_cast<zip_int64_t>(size);
}

std::string ReadAll(zip_source_t& source) {
    std::string bytes;
    if (zip_source_open(&source) < 0)
        return bytes;
    char part[1 << 14];
    for (zip_int64_t count = 0; (count = zip_source_read(&source, part, sizeof part)) > 0;)
        bytes.append(part, static_cast<size_t>(count));
    zip_source_close(&source);
    return bytes;
}

} // namespace

Result<Files> Unpack(std::string_view bytes, size_t mostBytes) {
    const Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr));
    const Archive archive = Open(source, ZIP_RDONLY);
    if (!archive)
        return Failure{"it is no zip archive"};
    const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
    if (count > MostFiles)
        return Failure{"the archive has too many files"};

    Files files;
    for (zip_uint64_t i = 0; i < static_cast<zip_uint64_t>(count); ++i) {
        zip_stat_t entry;
        constexpr zip_uint64_t Needed = ZIP_STAT_NAME | ZIP_STAT_SIZE;
        if (zip_stat_index(archive.get(), i, 0, &entry) < 0 || (entry.valid & Needed) != Needed)
            return Failure{"the archive is damaged"};
        const std::string_view name = entry.name;
        if (name.ends_with('/'))
            continue;
        // Checked before ReadFile allocates that size. The limit covers all files together: with
        // 100 bytes allowed, a file of 60 leaves 40, and a second one of 50 fails. The check also
        // keeps the subtraction from wrapping.
        if (entry.size > mostBytes)
            return Failure{"the archive unfolds to too many bytes"};
        mostBytes -= entry.size;
        if (!ReadFile(*archive, i, entry.size, files[std::string(name)]))
            return Failure{std::string(name) + " is damaged in the archive"};
    }
    return files;
}

Result<std::string> Pack(const Files& files) {
    const Source target(zip_source_buffer_create(nullptr, 0, 0, nullptr));
    Archive archive = Open(target, ZIP_CREATE | ZIP_TRUNCATE);
    if (!archive)
        return Failure{"the archive can't be made"};
    for (const auto& [name, content] : files) {
        // The buffer isn't copied, so the contents in `files` must stay unchanged until zip_close
        // has written them.
        Source source(zip_source_buffer(archive.get(), content.data(), content.size(), 0));
        const zip_int64_t index =
            source ? zip_file_add(archive.get(), name.c_str(), source.get(), ZIP_FL_ENC_UTF_8) : -1;
        if (index < 0)
            return Failure{name + " can't be packed"};
        (void)source.release(); // the archive owns it now
        zip_set_file_compression(archive.get(), static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0);
    }
    // A successful close frees the archive, so its owner must let go afterwards. A failed close
    // doesn't free it, and Discard does so instead. The target outlives both because of the extra
    // reference taken in Open.
    if (zip_close(archive.get()) < 0)
        return Failure{"the archive can't be written"};
    (void)archive.release();
    return ReadAll(*target);
}

} // namespace warren::Zip
