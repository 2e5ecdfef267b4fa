/*
 * Saves texture pages and sprite atlases as one run of bytes and loads them again. Write gathers
 * everything in memory through Writer and hands it over in one call. Read walks over a mapped file
 * with Reader in the same order: version, pages, then atlases with their sprites. Pixels aren't
 * copied on reading: the page views point into the mapping, which the result keeps alive through
 * its owner. A change to the order in one of the two methods must be made in the other, too.
 */
#include "engine/graphics/SpriteSheetFile.h"

#include "engine/Files.h"
#include "engine/MappedFile.h"

#include <cstring>
#include <string_view>
#include <type_traits>

namespace warren {

namespace {

// Stores numbers in the machine's own byte order, because the file is only used by the build that generated it.
constexpr uint32_t Version = 2;

class Writer {
public:
    std::string bytes;

    // Stores the value's memory as it is, so the layout of Texels and Rect is part of the file
    // format.
    template<class T> void Add(const T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Add(const std::string& text) {
        Add(static_cast<uint32_t>(text.size()));
        bytes += text;
    }
};

// Fails for good: after the first shortage, TakeBytes gives null even for sizes that would fit,
// and numbers come out as 0. So Read can go on and check once at the end.
class Reader {
public:
    explicit Reader(std::string_view bytes) : _rest(bytes) {}

    bool HasFailed() const { return _hasFailed; }

    // Null if there are fewer bytes left.
    const char* TakeBytes(size_t size) {
        if (size > _rest.size() || _hasFailed) {
            _hasFailed = true;
            return nullptr;
        }
        const char* bytes = _rest.data();
        _rest.remove_prefix(size);
        return bytes;
    }
    template<class T> T Take() {
        T value{};
        // Copied bytewise, because after a text of any length the value may not be aligned.
        if (const char* bytes = TakeBytes(sizeof value))
            std::memcpy(&value, bytes, sizeof value);
        return value;
    }
    std::string TakeText() {
        const auto size = Take<uint32_t>();
        const char* text = TakeBytes(size);
        return text ? std::string(text, size) : std::string();
    }

private:
    std::string_view _rest;
    bool _hasFailed = false;
};

} // namespace

Result<SpriteSheetFile> SpriteSheetFile::Read(const std::filesystem::path& file) {
    const std::shared_ptr<const MappedFile> mapped = MappedFile::Open(file);
    if (!mapped)
        return Failure{file.string() + ": it can't be opened"};
    Reader reader(mapped->Bytes());
    if (reader.Take<uint32_t>() != Version)
        return Failure{file.string() + ": made by another version"};

    constexpr int Size = TexturePages::Size;
    SpriteSheetFile sheets{.pages = {}, .atlases = {}, .owner = mapped};
    const auto pageCount = reader.Take<uint32_t>();
    // Stops at a failure, because a wrong count could otherwise add billions of entries.
    for (uint32_t i = 0; i < pageCount && !reader.HasFailed(); ++i) {
        PageCopies& copies = sheets.pages.emplace_back();
        // The file holds no sizes: the five copies are 2048, 1024, 512, 256 and 128 pixels wide,
        // largest first. After a failure `pixels` is null, but then the sheets aren't returned.
        for (int size = Size; copies.size() < TexturePages::Copies; size /= 2) {
            const char* pixels = reader.TakeBytes(size_t(size) * size * sizeof(Pixel));
            copies.emplace_back(size, size, reinterpret_cast<const Pixel*>(pixels));
        }
    }
    const auto atlasCount = reader.Take<uint32_t>();
    for (uint32_t i = 0; i < atlasCount && !reader.HasFailed(); ++i) {
        SpriteAtlas& atlas = sheets.atlases.emplace_back();
        atlas.path = reader.TakeText();
        const auto spriteCount = reader.Take<uint32_t>();
        for (uint32_t j = 0; j < spriteCount && !reader.HasFailed(); ++j) {
            Sprite& sprite = atlas.sprites.emplace_back();
            sprite.name = reader.TakeText();
            sprite.texels = reader.Take<Texels>();
            sprite.bounds = reader.Take<Rect>();
        }
    }
    if (reader.HasFailed())
        return Failure{file.string() + ": it is cut off"};
    return sheets;
}

std::optional<Failure> SpriteSheetFile::Write(const std::filesystem::path& file) const {
    Writer writer;
    writer.Add(Version);
    writer.Add(static_cast<uint32_t>(pages.size()));
    // Relies on copies of exactly the sizes that Read assumes, as none are stored.
    for (const PageCopies& copies : pages) {
        for (const ImageView& copy : copies)
            writer.bytes.append(reinterpret_cast<const char*>(copy.pixels),
                                size_t(copy.width) * copy.height * sizeof(Pixel));
    }
    writer.Add(static_cast<uint32_t>(atlases.size()));
    for (const SpriteAtlas& atlas : atlases) {
        writer.Add(atlas.path);
        writer.Add(static_cast<uint32_t>(atlas.sprites.size()));
        for (const Sprite& sprite : atlas.sprites) {
            writer.Add(sprite.name);
            writer.Add(sprite.texels);
            writer.Add(sprite.bounds);
        }
    }
    if (const std::error_code error = Files::Write(file, writer.bytes))
        return Failure{file.string() + ": " + error.message()};
    return std::nullopt;
}

} // namespace warren
