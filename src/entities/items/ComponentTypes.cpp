#include "entities/EntityComponentTypes.h"

namespace warren {

void AddItemComponents(ComponentTypes&) {}

} // namespace warren
