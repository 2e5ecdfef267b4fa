#include "engine/Scene.h"
#include "play/GameplayControls.h"
#include "play/GameplayManager.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

// Ice can't be outrun by whoever it will freeze.
bool IsOnIcePit(const LevelEntity& player, const LevelEntity* ground) {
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

// The stick alone only turns the rabbit, for the eye and for the button that steps where it looks. Nothing in a round
// depends on where the rabbit looks: no replay tells of it.
void TurnPlayer(const GameplayManager& manager, const GameplayControls& controls) {
    const Direction direction = controls.controllerEnabled && controls.actionSet.isEnabled
                                    ? controls.actionSet.GetLeftStickDirection()
                                    : Direction::None;
    if (direction == Direction::None || !manager.ShouldAcceptPlayerInput())
        return;
    const LevelEntity& player = *manager.Environment().localPlayer;
    const bool isStruggling = player.groundedComponent && player.groundedComponent->IsAttemptingToUnstick();
    if (player.isMoving || isStruggling)
        return;
    player.movementComponent->SetFacingDirection(direction);
    player.skeletonAnimationComponent->direction = direction;
}

} // namespace

void GameplayManager::Update() {
    if (_controls) {
        TurnPlayer(*this, *_controls);
        const Direction direction = _controls->CurrentMoveDirection();
        if (direction != Direction::None && ShouldAcceptPlayerInput())
            OnPlayerInput(direction);
        // A move that can't be made now is not made later.
        _controls->ClearInput();
    }
    if (!_isPaused)
        hintModule.Update(GetScene().clock.delta);
    if (gameState && gameState->IsRecordingTime())
        gameState->roundResult.time += GetScene().clock.delta;
}

bool GameplayManager::ShouldAcceptPlayerInput() const {
    const LevelEntity* player = _environment->localPlayer;
    return gameState && _environment->IsSpawnComplete() && !_environment->isEdited && !_isPaused &&
           !gameState->HasEnded() && !replayModule.IsPlaying() && !(_controls && _controls->IsZooming()) && player &&
           !IsHeld(*player);
}

} // namespace warren
