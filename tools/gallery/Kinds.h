#pragma once

#include "engine/graphics/Image.h"
#include "engine/graphics/Renderer.h"
#include "presentation/Media.h"

#include <string_view>

namespace warren {

// A level with one of every kind in the catalogue, as the game draws it. What can be switched off stands there a second
// time, switched off.
Result<Image> DrawKinds(Renderer& renderer, Media& media, std::string_view themeName, int pixelsPerTile);

} // namespace warren
