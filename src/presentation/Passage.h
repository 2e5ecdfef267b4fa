#pragma once

namespace warren {

class LevelEntity;

// Who enters a hole or a portal shrinks into it, and grows out of the other one.
namespace Passage {

// From 0, out of sight, to 1. `tickProgress` is that of the LevelView.
float SizeOf(const LevelEntity& entity, float tickProgress);

// Also in one that is still closed.
bool StandsInPortal(const LevelEntity& entity);

} // namespace Passage

} // namespace warren
