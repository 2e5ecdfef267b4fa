/*
 * Makes the collision and push components known to the entity component registry, each under a
 * text name that equals its class name. The two groups belong together: collision components
 * decide what a contact does, while push components decide whether and how an entity is shoved
 * aside. Some work as a pair, as the paddle's collision component looks up the paddle's push
 * component on its own entity.
 */
#include "engine/Record.h"
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/collision/ArrowCollisionComponent.h"
#include "simulation/entities/collision/BombCollisionComponent.h"
#include "simulation/entities/collision/GroundCollisionComponent.h"
#include "simulation/entities/collision/HoleCollisionComponent.h"
#include "simulation/entities/collision/LeverCollisionComponent.h"
#include "simulation/entities/collision/PaddleCollisionComponent.h"
#include "simulation/entities/collision/PaddlePushComponent.h"
#include "simulation/entities/collision/PlateCollisionComponent.h"
#include "simulation/entities/collision/PortalWallCollisionComponent.h"
#include "simulation/entities/collision/ProjectileCollisionComponent.h"
#include "simulation/entities/collision/RabbitPushComponent.h"
#include "simulation/entities/collision/RiverCollisionComponent.h"
#include "simulation/entities/collision/SkeletonPushComponent.h"
#include "simulation/entities/collision/SnowmanPushComponent.h"
#include "simulation/entities/collision/SpikesCollisionComponent.h"
#include "simulation/entities/collision/TreeCollisionComponent.h"
#include "simulation/entities/collision/WallShieldCollisionComponent.h"

namespace warren {

// A new subclass in this family needs an include above and a row here. The name is a plain string
// that the compiler doesn't check against the class, so renaming a class means changing both.
void AddCollisionComponents(ComponentTypes& types) {
    // The base class can be used as it is, so it has a row of its own beside its subclasses.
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

    // PushComponent has no include of its own above; its definition arrives through
    // PaddlePushComponent.h.
    types.Add<PushComponent>("PushComponent");
    types.Add<PaddlePushComponent>("PaddlePushComponent");
    types.Add<RabbitPushComponent>("RabbitPushComponent");
    types.Add<SkeletonPushComponent>("SkeletonPushComponent");
    types.Add<SnowmanPushComponent>("SnowmanPushComponent");
}

} // namespace warren
