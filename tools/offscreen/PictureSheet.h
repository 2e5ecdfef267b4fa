#pragma once

#include "engine/graphics/Image.h"

#include <vector>

namespace warren {

// Row by row on white; all are as large as the first.
Image PictureSheet(const std::vector<Image>& pictures, int columns);

} // namespace warren
