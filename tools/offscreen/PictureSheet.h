#pragma once

#include "engine/graphics/Image.h"

#include <vector>

namespace warren {

// Arranges pictures in rows on a white background. All must have the size of the first.
Image PictureSheet(const std::vector<Image>& pictures, int columns);

} // namespace warren
