/*
 * Registers the components of ground, characters, portals and ice, each type paired with the text
 * that names it. The texts are separate from the types, so neither a typing error nor a renamed
 * class shows up when building. Some types come in through the header of another one, so an
 * include may be needed even where its own name seems unused.
 */
#include "entities/EntityComponentTypes.h"

#include "entities/ground/BreakableGroundIceComponent.h"
#include "entities/ground/CharacterComponent.h"
#include "entities/ground/ElementPitComponent.h"
#include "entities/ground/FlatnessComponent.h"
#include "entities/ground/FloatableComponent.h"
#include "entities/ground/GoatComponent.h"
#include "entities/ground/GroundComponent.h"
#include "entities/ground/GroundIceComponent.h"
#include "entities/ground/GroundedComponent.h"
#include "entities/ground/GroundedDelegateComponent.h"
#include "entities/ground/HoleComponent.h"
#include "entities/ground/LockComponent.h"
#include "entities/ground/OffGroundComponent.h"
#include "entities/ground/PortalWallComponent.h"
#include "entities/ground/RabbitComponent.h"
#include "entities/ground/RiverComponent.h"
#include "entities/ground/SinkableComponent.h"
#include "entities/ground/SkeletonComponent.h"
#include "entities/ground/SnowmanComponent.h"
#include "entities/ground/StickyComponent.h"
#include "entities/ground/WallIceComponent.h"
#include "entities/ground/WallShieldComponent.h"

namespace warren {

void AddGroundComponents(ComponentTypes& types) {
    types.Add<GroundComponent>("GroundComponent");
    types.Add<GroundedComponent>("GroundedComponent");
    types.Add<GroundedDelegateComponent>("GroundedDelegateComponent");
    types.Add<StickyComponent>("StickyComponent");
    types.Add<FlatnessComponent>("FlatnessComponent");
    types.Add<FloatableComponent>("FloatableComponent");
    types.Add<OffGroundComponent>("OffGroundComponent");
    types.Add<SinkableComponent>("SinkableComponent");

    types.Add<CharacterComponent>("CharacterComponent");
    types.Add<RabbitComponent>("RabbitComponent");
    types.Add<GoatComponent>("GoatComponent");
    types.Add<SnowmanComponent>("SnowmanComponent");
    // Derives from EnemyComponent, which isn't registered here under a name of its own; its
    // OnUnpooled work reaches an entity through derived types such as this one.
    types.Add<SkeletonComponent>("SkeletonComponent");

    types.Add<HoleComponent>("HoleComponent");
    types.Add<LockComponent>("LockComponent");
    // Has no include of its own: PortalWallComponent.h brings it in, because the wall portal
    // derives from it. Both are registered, as an entity can carry either.
    types.Add<PortalComponent>("PortalComponent");
    types.Add<PortalWallComponent>("PortalWallComponent");
    types.Add<WallShieldComponent>("WallShieldComponent");

    types.Add<RiverComponent>("RiverComponent");
    types.Add<WallIceComponent>("WallIceComponent");
    types.Add<GroundIceComponent>("GroundIceComponent");
    // Not a kind of GroundIceComponent, despite the name: both derive straight from
    // EntityComponent. This one ends the slipperiness when a burn has run its course, the other
    // when its sheet is destroyed.
    types.Add<BreakableGroundIceComponent>("BreakableGroundIceComponent");
    types.Add<ElementPitComponent>("ElementPitComponent");
}

} // namespace warren
