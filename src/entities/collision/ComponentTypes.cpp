#include "entities/EntityComponentTypes.h"

namespace warren {

void AddCollisionComponents(ComponentTypes&) {}

} // namespace warren
