#include "engine/graphics/SpriteSheetFile.h"

#include "engine/Files.h"

#include <algorithm>
#include <fstream>
#include <type_traits>

namespace warren {

namespace {

// Numbers as this machine has them: the file never leaves the build that made it.
constexpr uint32_t Version = 1;

class Writer {
public:
    std::string bytes;

    template<class T> void Add(const T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Add(const std::string& text) {
        Add(static_cast<uint32_t>(text.size()));
        bytes += text;
    }
};

// Straight from the file, so that the pixels are copied only once.
class Reader {
public:
    explicit Reader(const std::filesystem::path& file) : _file(file, std::ios::binary) {}

    bool HasFailed() const { return !_file; }

    template<class T> T Take() {
        T value{};
        Copy(&value, sizeof value);
        return value;
    }
    std::string TakeText() {
        constexpr uint32_t MostCharacters = 4096;
        std::string text(std::min(Take<uint32_t>(), MostCharacters), '\0');
        Copy(text.data(), text.size());
        return text;
    }
    void Copy(void* target, size_t size) { _file.read(static_cast<char*>(target), static_cast<std::streamsize>(size)); }

private:
    std::ifstream _file;
};

} // namespace

Result<SpriteSheetFile> SpriteSheetFile::Read(const std::filesystem::path& file) {
    Reader reader(file);
    if (reader.HasFailed())
        return Failure{file.string() + ": it can't be opened"};
    if (reader.Take<uint32_t>() != Version)
        return Failure{file.string() + ": made by another version"};

    SpriteSheetFile sheets;
    const auto pageCount = reader.Take<uint32_t>();
    for (uint32_t i = 0; i < pageCount && !reader.HasFailed(); ++i) {
        Image& page = sheets.pages.emplace_back(TexturePages::Size, TexturePages::Size);
        reader.Copy(page.pixels.data(), page.pixels.size() * sizeof(Pixel));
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
    for (const Image& page : pages)
        writer.bytes.append(reinterpret_cast<const char*>(page.pixels.data()), page.pixels.size() * sizeof(Pixel));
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
