#pragma once

#include "engine/Rect.h"
#include "engine/graphics/Sprite.h"

#include <span>
#include <vector>

namespace warren::SpriteSlicer {

// Cuts a sprite that is drawn at `position` into one slice for each area, in world coordinates. The pivot of each slice
// is its lower left corner; `slicePositions` receives the positions at which the slices cover the original. Cuts lie
// between pixels. Slices outside the sprite are empty.
std::vector<Sprite> Slice(const Sprite& sprite, Vector2 position, std::span<const Rect> areas,
                          std::vector<Vector2>& slicePositions);

} // namespace warren::SpriteSlicer
