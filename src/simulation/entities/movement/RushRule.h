#pragma once

namespace warren {

class LevelEntity;

// Whether the entity's running step may be finished early, so that a quick player never has to wait. Only if the step
// would end without a collision, and without going on through a hole, over ice or into a portal.
bool ShouldRush(LevelEntity& entity);

} // namespace warren
