#pragma once

#include "engine/Rect.h"
#include "engine/graphics/Sprite.h"

#include <span>
#include <vector>

namespace warren::SpriteSlicer {

// Cuts the parts that lie in the given areas of the world out of a sprite that stands at `position`, one for each area.
// Each slice has its pivot in its lower left corner; where it must stand to cover the original is written to
// `slicePositions`. Cuts go between pixels. A part outside the sprite is empty.
std::vector<Sprite> Slice(const Sprite& sprite, Vector2 position, std::span<const Rect> areas,
                          std::vector<Vector2>& slicePositions);

} // namespace warren::SpriteSlicer
