#pragma once

namespace warren {

class LevelEntity;

namespace Squeeze {

// What the next stroke of the piston would crush, since it has no room to give way; null for nothing, and for whoever
// is no piston.
const LevelEntity* VictimOf(const LevelEntity& piston);

} // namespace Squeeze

} // namespace warren
