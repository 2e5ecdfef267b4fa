#pragma once

#include "engine/OrderedMap.h"

namespace warren {

class EntityPool;
class LevelDefinition;

// Estimates how many entities of each kind a round of the level can need, including those that appear during play, such
// as projectiles, fire and explosions.
OrderedMap<int> CountNeededEntities(const LevelDefinition& definition, const EntityPool& pool);

} // namespace warren
