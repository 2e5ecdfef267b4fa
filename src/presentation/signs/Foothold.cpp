/*
 * Answers where a jump that starts now would land and what stands in the way, for the signs that
 * show it.
 */
#include "presentation/signs/Foothold.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/FollowCostComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren::Foothold {

const LevelEntity* At(Vector2 center, const LevelEntity& jumper) {
    // The time counts because ground may move while the jumper is under way. The jumper needs a
    // movementComponent, which is used unchecked.
    const auto ticks = static_cast<float>(jumper.movementComponent->MoveDurationInTimeScaledTicks());
    return jumper.environment->moveLandingProjector->MoveLandingForEntity(jumper, center, ticks).Ground();
}

const LevelEntity* ObstacleAt(Vector2 place, const LevelEntity& rabbit, const LevelEntity* ignored) {
    constexpr float Radius = 0.3f;
    const auto found = rabbit.environment->EntitiesWithinRadius(Radius, place, [&](const LevelEntity& other) {
        return &other != &rabbit && &other != ignored && other.followCostComponent &&
               other.followCostComponent->CurrentCost(rabbit) >= FollowCostComponent::BlockedCost;
    });
    // The first that the query lists, which need not be the nearest.
    return found.empty() ? nullptr : found.front();
}

} // namespace warren::Foothold
