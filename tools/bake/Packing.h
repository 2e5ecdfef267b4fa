#pragma once

#include "BakedPicture.h"

#include "engine/graphics/SpriteSheetFile.h"

namespace warren {

// Crops the transparent edges of all images, and arranges them on texture pages.
Result<SpriteSheetFile> Pack(const BakedPictures& pictures);

} // namespace warren
