#pragma once

namespace warren {

class LevelEntity;

// Whether the entity's running step may be finished early, so that a quick player never has to wait. This is allowed
// only if the step would end without a collision, and not in a hole, on ice or in a portal.
bool ShouldRush(LevelEntity& entity);

} // namespace warren
