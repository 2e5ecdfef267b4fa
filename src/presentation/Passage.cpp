#include "presentation/Passage.h"

#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

using namespace MovementComponentExtensions;

float Passage::SizeOf(const LevelEntity& entity, float tickProgress) {
    const MoveOperation* step = CurrentMoveOperation(&entity);
    if (!step || !step->positionEaser) {
        // The player's rabbit stays hidden inside the portal. Other entities only stay hidden once the round has ended.
        const bool hasLeft =
            !entity.portalComponent && entity.IsInEnvironment() &&
            (entity.environment->gameState->HasEnded() || &entity == entity.environment->localPlayer) &&
            GroundComponentExtensions::ContainsPortal(CurrentLandingEntity(&entity));
        return hasLeft ? 0 : 1;
    }
    const bool goesIn = IsMovingInHole(&entity) || IsMovingInPortal(&entity);
    const bool comesOut = IsMovingOutHole(&entity) || IsMovingOutPortal(&entity);
    if (!goesIn && !comesOut)
        return 1;
    // The drawn position lies between the last tick and this one.
    const int lastAdvance = step->ShouldUseConstantTimeScale() ? 2 : entity.environment->SyncedDeltaTicks();
    const float ticksAgo = (1 - tickProgress) * static_cast<float>(lastAdvance);
    const VectorEaser& way = *step->positionEaser;
    const float done = way.tickDuration > 0 ? std::clamp((way.elapsed - ticksAgo) / way.tickDuration, 0.f, 1.f) : 1;
    // The last moment of going in is hardly ever drawn, because coming out begins in the same tick. So the entity must
    // already be invisible after three quarters of the way in.
    constexpr float Gone = 0.75f;
    return std::clamp(std::min(goesIn ? 2 * (Gone - done) : 1, comesOut ? 2 * done : 1), 0.f, 1.f);
}

bool Passage::StandsInPortal(const LevelEntity& entity) {
    const LevelEntity* ground = CurrentLandingEntity(&entity);
    return ground && ground->groundComponent &&
           (ground->groundComponent->IsGroundForObstacle(ObstacleType::PortalWall) ||
            ground->groundComponent->IsGroundForObstacle(ObstacleType::PortalGround));
}

} // namespace warren
