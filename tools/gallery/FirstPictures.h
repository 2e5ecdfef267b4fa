#pragma once

#include "engine/graphics/Renderer.h"
#include "presentation/Media.h"

#include <string>
#include <vector>

namespace warren {

// Draws what a player sees at the beginning of each level, on a wide screen with the rabbit in the middle.
// There are eight levels in a row. Also prints how much of the level is visible. Without `files`, draws all
// levels of the kingdom.
Result<Image> DrawFirstPictures(Renderer& renderer, Media& media, const std::vector<std::string>& files);

} // namespace warren
