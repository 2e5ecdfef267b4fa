#pragma once

#include "BakedPicture.h"

#include "engine/graphics/SpriteSheetFile.h"

namespace warren {

// Cuts the empty rims away and finds a place for every picture.
Result<SpriteSheetFile> Pack(const BakedPictures& pictures);

} // namespace warren
