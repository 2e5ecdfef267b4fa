#include "entities/EntityComponentTypes.h"

namespace warren {

void AddEnemyComponents(ComponentTypes&) {}

} // namespace warren
