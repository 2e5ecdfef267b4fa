#pragma once

#include "engine/Result.h"
#include "engine/graphics/SpriteCache.h"

#include <filesystem>
#include <memory>
#include <vector>

namespace warren {

// What the build makes of the art: pages of pixels as they go to the graphics card, and where each picture lies on
// them.
struct SpriteSheetFile {
    std::vector<PageCopies> pages;
    std::vector<SpriteAtlas> atlases;
    std::shared_ptr<const void> owner; // of the pixels

    static Result<SpriteSheetFile> Read(const std::filesystem::path& file);
    [[nodiscard]] std::optional<Failure> Write(const std::filesystem::path& file) const;
};

} // namespace warren
