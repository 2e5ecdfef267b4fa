#pragma once

#include "presentation/SortingLayer.h"
#include "simulation/entities/LivingEntity.h"

#include <cstdint>

namespace warren {

class DrawList;
class LevelView;
struct Sprite;

// A flat sprite on the ground. It moves and disappears with the ground.
struct Decal {
    LivingEntity ground;
    const Sprite* sprite = nullptr;
    Vector2 offset; // from the centre of the ground
    Vector2 scale{1, 1};
    StaticSortingOrder order = StaticSortingOrder::StaticDecal;

    // Whether the sprite is cut off at the edges of its tile, because the decal continues on other tiles.
    bool isClipped = false;
    // All parts of the same decal have the same id. 0 means that there is only one part.
    uint32_t groupId = 0;

    float alpha = 1;
    bool isFading = false;

    void Draw(DrawList& list, const LevelView& levelView) const;
};

} // namespace warren
