#pragma once

#include "engine/OrderedMap.h"

namespace warren {

class EntityPool;
class LevelDefinition;

// How many entities of each kind a round of the level can need, with all that its objects bring with them or leave
// behind.
OrderedMap<int> CountNeededEntities(const LevelDefinition& definition, const EntityPool& pool);

} // namespace warren
