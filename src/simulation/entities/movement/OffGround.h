#pragma once

namespace warren {

class LevelEntity;

// Handles entities that end up where there is no ground, which means over water or lava.
namespace OffGround {

// Whether there is no ground under the entity. Checked after each step, and when its ground is gone.
bool ShouldHandleOffGroundInteraction(const LevelEntity& entity);

// Lets the entity float, use a land potion, sink or burn.
void HandleOffGroundInteraction(LevelEntity& entity);

} // namespace OffGround

} // namespace warren
