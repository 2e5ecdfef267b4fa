#pragma once

#include "BakedPicture.h"

#include "engine/Result.h"

#include <filesystem>

namespace warren {

// Draws all SVG files below the folder. 128 units are one tile, and the pivot is the origin of the coordinates.
//
// `recolors.json` in the folder creates further folders, with the same drawings in other colours:
//
//     {"things/crate_stone": {"from": "things/crate_wood", "colors": {"#b07a45": "#9aa0a8"}}}
//
// Drawings that already exist in the new folder aren't replaced.
Result<BakedPictures> DrawSvgFolder(const std::filesystem::path& folder);

// Draws a single file, such as an icon.
Result<Image> DrawSvg(const std::filesystem::path& file);

} // namespace warren
