#pragma once

#include "engine/Result.h"
#include "engine/graphics/SpriteCache.h"

#include <filesystem>
#include <memory>
#include <vector>

namespace warren {

// The file that the build generates from the art: texture pages ready for the graphics card, and the position of each
// sprite on them.
struct SpriteSheetFile {
    std::vector<PageCopies> pages;
    std::vector<SpriteAtlas> atlases;
    std::shared_ptr<const void> owner; // keeps the memory of the pixels alive

    static Result<SpriteSheetFile> Read(const std::filesystem::path& file);
    [[nodiscard]] std::optional<Failure> Write(const std::filesystem::path& file) const;
};

} // namespace warren
