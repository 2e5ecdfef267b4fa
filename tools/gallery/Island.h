#pragma once

#include "Sheet.h"

namespace warren {

// An island with all that terrain can do: bays, bridges, inner corners, walls, ice and decals.
Result<Sheet> IslandSheet(const SpriteCache& sprites, const std::string& theme);

} // namespace warren
