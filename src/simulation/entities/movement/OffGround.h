#pragma once

namespace warren {

class LevelEntity;

// What becomes of an entity that ends a step where there is no ground.
namespace OffGround {

// Whether there is nothing under it. Asked after each step, and when its ground has gone.
bool ShouldHandleOffGroundInteraction(const LevelEntity& entity);

// It floats, makes itself land, sinks or burns.
void HandleOffGroundInteraction(LevelEntity& entity);

} // namespace OffGround

} // namespace warren
