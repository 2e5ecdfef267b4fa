/*
 * Enters the ground components in a ComponentTypes table, pairing each class with a text name that
 * equals its class name.
 */
#include "simulation/entities/EntityComponentTypes.h"

#include "simulation/entities/ground/BreakableGroundIceComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/ElementPitComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/GoatComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundIceComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/GroundedDelegateComponent.h"
#include "simulation/entities/ground/HoleComponent.h"
#include "simulation/entities/ground/LockComponent.h"
#include "simulation/entities/ground/OffGroundComponent.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "simulation/entities/ground/RabbitComponent.h"
#include "simulation/entities/ground/RiverComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/ground/SkeletonComponent.h"
#include "simulation/entities/ground/SnowmanComponent.h"
#include "simulation/entities/ground/StickyComponent.h"
#include "simulation/entities/ground/WallIceComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"

namespace warren {

// A new component of this group needs an include above and an Add() here. The string is
// independent of the template argument and the compiler doesn't compare them, so a renamed class
// keeps its old name in the table until the string is changed too.
void AddGroundComponents(ComponentTypes& types) {
    types.Add<GroundComponent>("GroundComponent");
    types.Add<GroundedComponent>("GroundedComponent");
    types.Add<GroundedDelegateComponent>("GroundedDelegateComponent");
    types.Add<StickyComponent>("StickyComponent");
    types.Add<FlatnessComponent>("FlatnessComponent");
    types.Add<FloatableComponent>("FloatableComponent");
    types.Add<OffGroundComponent>("OffGroundComponent");
    types.Add<SinkableComponent>("SinkableComponent");

    // EnemyComponent has no entry because it serves as a base class; a class derived from it, such
    // as GoatComponent, is registered instead.
    types.Add<CharacterComponent>("CharacterComponent");
    types.Add<RabbitComponent>("RabbitComponent");
    types.Add<GoatComponent>("GoatComponent");
    types.Add<SnowmanComponent>("SnowmanComponent");
    types.Add<SkeletonComponent>("SkeletonComponent");

    types.Add<HoleComponent>("HoleComponent");
    types.Add<LockComponent>("LockComponent");
    // PortalComponent has no include line of its own above. Its declaration arrives through one of
    // the other headers, so removing an include that seems unneeded can break this line.
    types.Add<PortalComponent>("PortalComponent");
    types.Add<PortalWallComponent>("PortalWallComponent");
    types.Add<WallShieldComponent>("WallShieldComponent");

    types.Add<RiverComponent>("RiverComponent");
    types.Add<WallIceComponent>("WallIceComponent");
    types.Add<GroundIceComponent>("GroundIceComponent");
    // Registered apart from GroundIceComponent, since it is a class of its own that derives
    // directly from EntityComponent.
    types.Add<BreakableGroundIceComponent>("BreakableGroundIceComponent");
    types.Add<ElementPitComponent>("ElementPitComponent");
}

} // namespace warren
