#include "entities/EntityComponentTypes.h"

namespace warren {

void AddAnimationComponents(ComponentTypes&) {}

} // namespace warren
