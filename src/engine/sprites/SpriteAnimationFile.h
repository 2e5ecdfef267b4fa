#pragma once

#include "engine/Result.h"
#include "engine/sprites/SpriteAnimationConfig.h"

#include <string>
#include <string_view>

namespace warren {

// Reads and writes sprite animations: ".spanim" files, streams of records in the published format [MS-NRBF].
namespace SpriteAnimationFile {

// Paths in the content. For the entity "ground": "Sprites/BakedAnimations/ground/ground.spanim" and, for example,
// ".../ground_forest_3_0".
std::string AnimationConfigResourcePath(std::string_view entityName);
std::string SpriteSheetResourcePath(std::string_view entityName, std::string_view skin, int layer, int sheetIndex);

Result<SpriteAnimationConfig> Load(std::string_view entityName);

// Read() returns an error if the file has any unexpected content.
Result<SpriteAnimationConfig> Read(std::string_view bytes);

std::string Write(const SpriteAnimationConfig& config);

} // namespace SpriteAnimationFile

} // namespace warren
