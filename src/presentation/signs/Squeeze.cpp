/*
 * Foretells whether a piston's next stroke would crush something. VictimOf asks ObstacleAt twice,
 * first for what the paddle would hit and then for what would block that in turn.
 */
#include "presentation/signs/Squeeze.h"

#include "core/Direction.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/PaddleComponent.h"
#include "simulation/entities/machines/PistonComponent.h"

namespace warren::Squeeze {

namespace {

// What the mover would run into there.
const LevelEntity* ObstacleAt(Vector2 place, const LevelEntity& mover) {
    constexpr float Radius = 0.3f;
    // The mover itself is left out, since it may be within the radius. One without a
    // collisionComponent runs into nothing.
    const auto found = mover.environment->EntitiesWithinRadius(Radius, place, [&mover](const LevelEntity& other) {
        return &other != &mover && mover.collisionComponent && mover.collisionComponent->IsCompatibleForRecoil(other);
    });
    return found.empty() ? nullptr : found.front();
}

} // namespace

const LevelEntity* VictimOf(const LevelEntity& piston) {
    const PistonComponent* machine = piston.pistonComponent;
    // Only a retracted, unshielded piston with a paddle has a stroke ahead of it.
    if (!machine || !machine->paddle || !machine->IsRetracted() || ShieldComponentExtensions::IsShielded(&piston))
        return nullptr;
    const Vector2 stroke = DirectionExtensions::ToVector2(piston.StartDirection());
    const LevelEntity* pushed = ObstacleAt(machine->PaddleOnPosition(), *machine->paddle->entity);
    // Something hit at x = 3 by a stroke of (1, 0) is a victim only if an obstacle is near x = 4.
    // Otherwise it is just pushed on.
    return pushed && ObstacleAt(pushed->WorldCenter() + stroke, *pushed) ? pushed : nullptr;
}

} // namespace warren::Squeeze
