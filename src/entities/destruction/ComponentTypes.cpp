#include "entities/EntityComponentTypes.h"

namespace warren {

void AddDestructionComponents(ComponentTypes&) {}

} // namespace warren
