#pragma once

namespace warren {

class LevelEntity;

// Whether the running step of the entity may end early, so that a quick player is never kept waiting: only when it
// would end in peace anyway.
bool ShouldRush(LevelEntity& entity);

} // namespace warren
