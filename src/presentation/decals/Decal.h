#pragma once

#include "presentation/SortingLayer.h"
#include "simulation/entities/LivingEntity.h"

#include <cstdint>

namespace warren {

class DrawList;
class LevelView;
struct Sprite;

// A flat picture on the ground. It moves along with the ground and goes with it.
struct Decal {
    LivingEntity ground;
    const Sprite* sprite = nullptr;
    Vector2 offset; // from the centre of the ground
    Vector2 scale{1, 1};
    StaticSortingOrder order = StaticSortingOrder::StaticDecal;

    // Cut at the edges and the round corners of its tile: a part of what lies on several.
    bool isClipped = false;
    // The other parts have the same number; 0 has none.
    uint32_t groupId = 0;

    float alpha = 1;
    bool isFading = false;

    void Draw(DrawList& list, const LevelView& levelView) const;
};

} // namespace warren
