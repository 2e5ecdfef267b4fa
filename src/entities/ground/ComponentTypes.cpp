#include "entities/EntityComponentTypes.h"

namespace warren {

void AddGroundComponents(ComponentTypes&) {}

} // namespace warren
