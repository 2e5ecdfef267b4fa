#pragma once

#include "engine/graphics/Renderer.h"
#include "level/Theme.h"
#include "presentation/Media.h"

#include <memory>

namespace warren {

// Draws a level with one entity of each kind. Those that can be switched off are there a second time, switched off.
Result<std::unique_ptr<RenderTexture>> DrawKinds(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile);

// Draws an island with all shapes of terrain: bays, bridges, inner corners, walls and ice.
Result<std::unique_ptr<RenderTexture>> DrawIsland(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile);

} // namespace warren
