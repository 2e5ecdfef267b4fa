#include "entities/EntityComponentTypes.h"

namespace warren {

void AddMovementComponents(ComponentTypes&) {}

} // namespace warren
