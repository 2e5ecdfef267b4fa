#include "entities/collision/CollisionComponent.h"

namespace warren {} // namespace warren
