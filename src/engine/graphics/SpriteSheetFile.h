#pragma once

#include "engine/Result.h"
#include "engine/graphics/SpriteCache.h"

#include <filesystem>
#include <vector>

namespace warren {

// What the build makes of the art: pages of pixels as they go to the graphics card, and where each picture lies on
// them.
struct SpriteSheetFile {
    std::vector<Image> pages;
    std::vector<SpriteAtlas> atlases;

    static Result<SpriteSheetFile> Read(const std::filesystem::path& file);
    [[nodiscard]] std::optional<Failure> Write(const std::filesystem::path& file) const;
};

} // namespace warren
