#pragma once

#include "engine/graphics/Renderer.h"
#include "level/Theme.h"
#include "presentation/Media.h"

#include <memory>

namespace warren {

// A level with one of every kind in the catalogue, as the game draws it. What can be switched off stands there a second
// time, switched off.
Result<std::unique_ptr<RenderTexture>> DrawKinds(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile);

// An island with all that terrain can do: bays, bridges, inner corners, walls and ice.
Result<std::unique_ptr<RenderTexture>> DrawIsland(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile);

} // namespace warren
