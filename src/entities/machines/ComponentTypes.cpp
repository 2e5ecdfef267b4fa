#include "entities/EntityComponentTypes.h"

namespace warren {

void AddMachineComponents(ComponentTypes&) {}

} // namespace warren
