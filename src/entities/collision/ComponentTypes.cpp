/*
 * Adds the components for contact and for pushing to the table of types that the caller passes in.
 * Each call ties a class, known at compile time, to a string that can be looked up at run time.
 * The strings match the class names, but nothing enforces this: a renamed class keeps its old
 * string until that is edited too. The compiler doesn't report a component that is included above
 * but not added here.
 */
#include "engine/Record.h"
#include "entities/EntityComponentTypes.h"
#include "entities/collision/ArrowCollisionComponent.h"
#include "entities/collision/BombCollisionComponent.h"
#include "entities/collision/GroundCollisionComponent.h"
#include "entities/collision/HoleCollisionComponent.h"
#include "entities/collision/LeverCollisionComponent.h"
#include "entities/collision/PaddleCollisionComponent.h"
#include "entities/collision/PaddlePushComponent.h"
#include "entities/collision/PlateCollisionComponent.h"
#include "entities/collision/PortalWallCollisionComponent.h"
#include "entities/collision/ProjectileCollisionComponent.h"
#include "entities/collision/RabbitPushComponent.h"
#include "entities/collision/RiverCollisionComponent.h"
#include "entities/collision/SkeletonPushComponent.h"
#include "entities/collision/SnowmanPushComponent.h"
#include "entities/collision/SpikesCollisionComponent.h"
#include "entities/collision/TreeCollisionComponent.h"
#include "entities/collision/WallShieldCollisionComponent.h"

namespace warren {

void AddCollisionComponents(ComponentTypes& types) {
    // The general component is added under its own name, beside the special ones that derive from
    // it, such as those of rivers and spikes. Its definition comes in with their headers.
    types.Add<CollisionComponent>("CollisionComponent");
    types.Add<ArrowCollisionComponent>("ArrowCollisionComponent");
    types.Add<BombCollisionComponent>("BombCollisionComponent");
    types.Add<GroundCollisionComponent>("GroundCollisionComponent");
    types.Add<HoleCollisionComponent>("HoleCollisionComponent");
    types.Add<LeverCollisionComponent>("LeverCollisionComponent");
    types.Add<PaddleCollisionComponent>("PaddleCollisionComponent");
    types.Add<PlateCollisionComponent>("PlateCollisionComponent");
    types.Add<PortalWallCollisionComponent>("PortalWallCollisionComponent");
    types.Add<ProjectileCollisionComponent>("ProjectileCollisionComponent");
    types.Add<RiverCollisionComponent>("RiverCollisionComponent");
    types.Add<SpikesCollisionComponent>("SpikesCollisionComponent");
    types.Add<TreeCollisionComponent>("TreeCollisionComponent");
    types.Add<WallShieldCollisionComponent>("WallShieldCollisionComponent");

    // Pushing has its own family of components. RabbitPushComponent, for example, falls back on
    // PushComponent for whatever it doesn't treat specially.
    types.Add<PushComponent>("PushComponent");
    types.Add<PaddlePushComponent>("PaddlePushComponent");
    types.Add<RabbitPushComponent>("RabbitPushComponent");
    types.Add<SkeletonPushComponent>("SkeletonPushComponent");
    types.Add<SnowmanPushComponent>("SnowmanPushComponent");
}

} // namespace warren
