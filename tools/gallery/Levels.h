#pragma once

#include "engine/graphics/Image.h"
#include "engine/graphics/Renderer.h"
#include "level/Theme.h"
#include "presentation/Media.h"

namespace warren {

// A level with one of every kind in the catalogue, as the game draws it. What can be switched off stands there a second
// time, switched off.
Result<Image> DrawKinds(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile);

// An island with all that terrain can do: bays, bridges, inner corners, walls and ice.
Result<Image> DrawIsland(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile);

} // namespace warren
