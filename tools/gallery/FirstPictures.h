#pragma once

#include "engine/graphics/Renderer.h"
#include "presentation/Media.h"

#include <string>
#include <vector>

namespace warren {

// What a player sees first of levels, side by side, eight in a row: the rabbit in the middle of a wide screen. Prints
// how good a beginning that is. All levels of the kingdom, in their order, unless files are named.
Result<Image> DrawFirstPictures(Renderer& renderer, Media& media, const std::vector<std::string>& files);

} // namespace warren
