#include "simulation/CollisionSystem.h"

namespace warren {} // namespace warren
