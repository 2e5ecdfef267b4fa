#pragma once

#include "engine/Result.h"
#include "engine/sprites/SpriteAnimationConfig.h"

#include <string>
#include <string_view>

namespace warren {

// Flip-books as files: ".spanim", a stream of records in the published format [MS-NRBF].
namespace SpriteAnimationFile {

// The content "Sprites/BakedAnimations/ground/ground.spanim" and its pictures, ".../ground_forest_3_0".
std::string AnimationConfigResourcePath(std::string_view entityName);
std::string SpriteSheetResourcePath(std::string_view entityName, std::string_view skin, int layer, int sheetIndex);

Result<SpriteAnimationConfig> Load(std::string_view entityName);

// Anything that is not wholly such a file is refused.
Result<SpriteAnimationConfig> Read(std::string_view bytes);

std::string Write(const SpriteAnimationConfig& config);

} // namespace SpriteAnimationFile

} // namespace warren
