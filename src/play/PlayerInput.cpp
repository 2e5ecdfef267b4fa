/*
 * Decides whether a move by the player is accepted at this moment. The level must have spawned,
 * the round must be neither paused nor ended, no replay may be playing, and nothing on the ground
 * or in the rabbit's own state may hold it.
 */
#include "entities/destruction/DestroyComponent.h"
#include "entities/destruction/FreezableComponent.h"
#include "entities/ground/GroundComponent.h"
#include "entities/ground/GroundedComponent.h"
#include "entities/movement/MovementComponent.h"
#include "play/GameplayManager.h"

namespace warren {

namespace {

// Ice can't be outrun by whoever it will freeze.
bool IsOnIcePit(const LevelEntity& player, const LevelEntity* ground) {
    // The tile where the rabbit will land counts too, so a hop towards an active pit holds it
    // before it arrives.
    return player.freezableComponent && player.freezableComponent->freezesAnimation &&
           (GroundComponentExtensions::ContainsActiveIcePit(ground) ||
            GroundComponentExtensions::ContainsActiveIcePit(
                MovementComponentExtensions::ProjectedLandingEntity(&player)));
}

// Whether something holds the rabbit that has to let go first.
bool IsHeld(const LevelEntity& player) {
    using namespace GroundComponentExtensions;
    using namespace MovementComponentExtensions;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(&player, false);
    return DestroyComponentExtensions::IsDestroyed(&player) ||
           FreezableComponentExtensions::IsAnimationFrozen(&player) || IsSlipping(&player) || ContainsHole(ground) ||
           ContainsPortal(ground) || IsMovingInOrOutHole(&player) || IsMovingInOrOutPortal(&player) ||
           IsOnIcePit(player, ground);
}

} // namespace

bool GameplayManager::ShouldAcceptPlayerInput() const {
    // This can be null, so it is tested below before it is dereferenced for IsHeld(), just as
    // gameState is before HasEnded().
    const LevelEntity* player = _environment->localPlayer;
    return gameState && _environment->IsSpawnComplete() && !_isPaused && !gameState->HasEnded() &&
           !replayModule.IsPlaying() && player && !IsHeld(*player);
}

} // namespace warren
