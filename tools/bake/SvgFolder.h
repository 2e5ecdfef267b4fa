#pragma once

#include "BakedPicture.h"

#include "engine/Result.h"

#include <filesystem>

namespace warren {

// Draws every SVG file below the folder, 128 units to a tile, with the pivot where its coordinates are 0, 0.
//
// `recolors.json` in the folder makes further folders from those that are there, in other colours:
//
//     {"things/crate_stone": {"from": "things/crate_wood", "colors": {"#b07a45": "#9aa0a8"}}}
//
// What such a folder has drawn itself stays as it is.
Result<BakedPictures> DrawSvgFolder(const std::filesystem::path& folder);

// One alone, a pixel to a unit.
Result<Image> DrawSvg(const std::filesystem::path& file);

} // namespace warren
