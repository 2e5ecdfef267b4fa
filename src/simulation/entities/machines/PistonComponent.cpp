/*
 * Drives a paddle between the piston's own centre and the place one tile ahead. Adding the piston
 * to a level creates the paddle as a second entity, and removing the piston removes it again.
 * Push() and Retract() start a stroke through BeginStroke(), SyncedUpdate() advances it, and
 * EndStroke() puts the state at rest. The state alone decides the target position, while
 * paddlePositioner exists only during a stroke. Once the paddle is lost, the null pointer makes
 * both strokes return early.
 */
#include "simulation/entities/machines/PistonComponent.h"

#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/PushSystem.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundedDelegateComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/PaddleComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <utility>

namespace warren {

namespace {

Vector3 InSpace(Vector2 position) {
    return {position.x, position.y, 0};
}

} // namespace

const Record<PistonComponent>& PistonComponent::Settings() {
    static const Record<PistonComponent> Fields = {
        Component::Settings(),
        {"paddleName", &PistonComponent::paddleName},
        {"pushAnimationDurationInTicks", &PistonComponent::pushAnimationDurationInTicks},
    };
    return Fields;
}

void PistonComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // CreatePaddle() reads this state through TargetPosition(), so it has to be set before the
    // piston is added to the environment.
    _state = entity->StartsOn() ? State::Extended : State::Retracted;
    _stateBefore = _state;
}

void PistonComponent::OnPool() {
    paddlePositioner.reset();
}

// -- The paddle

void PistonComponent::OnEnvironmentDidAdd(LevelEnvironment& environment) {
    CreatePaddle(environment);
}

void PistonComponent::CreatePaddle(LevelEnvironment& environment) {
    const TileObjectPtr tileObject = LocalBuilderItemManager::GetTileObject(paddleName);
    if (!tileObject)
        return;
    // The id is derived from the piston's, so a piston "p7" gets the paddle "p7-paddle".
    tileObject->id = entity->Id() + "-paddle";
    tileObject->startCoordinate = PaddleStartCoordinate();
    tileObject->startRotation = entity->tileObject->startRotation;
    LevelEntity* paddleEntity = environment.entityPool->UnpoolEntity(tileObject, &environment);
    if (!paddleEntity)
        return;

    paddle = paddleEntity->paddleComponent;
    paddle->piston = this;
    paddleEntity->groundedDelegateComponent->groundedDelegate = entity;
    paddleEntity->positionTracker->UpdatePosition(TargetPosition());
    if (paddleEntity->destroyComponent) {
        _paddleDestruction = paddleEntity->destroyComponent->onWillDestroy.Add(
            [this](LevelEntity*, LevelEntity&) { OnPaddleDestroyed(); });
    }
    environment.AddLevelEntity(*paddleEntity);
    // A retracted paddle sits at the centre of the piston, so the two colliders overlap and must
    // not collide.
    environment.collisionSystem->IgnoreCollision(paddleEntity->mainCollider, entity->mainCollider);
}

void PistonComponent::OnEnvironmentWillRemove(LevelEnvironment& environment) {
    // Ended first, so that removing the paddle below can't run OnPaddleDestroyed() for a piston
    // that is leaving the level.
    _paddleDestruction.End();
    // The local pointer is needed because DetachFromPiston() sets `paddle` to null before the
    // entity is removed.
    if (PaddleComponent* removed = paddle) {
        removed->DetachFromPiston();
        environment.RemoveEntity(*removed->entity);
    }
}

// A piston without a paddle no longer works, so the engine that toggles it is stopped, too.
void PistonComponent::OnPaddleDestroyed() {
    _paddleDestruction.End();
    paddle->DetachFromPiston();
    paddlePositioner.reset();
    _state = State::Retracted;
    // Reset together with _state, because IsPushing() would otherwise stay true: updates are
    // skipped from here on, and SyncedUpdate() is what normally refreshes this value.
    _stateBefore = State::Retracted;
    skipUpdates = true;
    entity->toggleEngineComponent->skipUpdates = true;
    entity->toggleComponent->UnlinkFromSwitches();
    EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Secondary, "destroy_paddle");
}

// -- Strokes

void PistonComponent::Push() {
    if (!paddle)
        return;
    const auto animation = entity->toggleEngineComponent->AnimateOn("push", entity->StartDirection());
    // The push animation has already been started here; RefusePush() replaces it, and the state
    // and the paddle stay as they were.
    if (LevelEntity* shield = ShieldComponentExtensions::GetCurrentShield(entity)) {
        RefusePush(*shield);
        return;
    }
    SetStrokeProgress(animation.get(), PaddleOnPosition());
    // A repeated push only brings the animation into line with the paddle. It doesn't restart the
    // stroke.
    if (IsPushing() || IsExtended())
        return;
    BeginStroke(State::Pushing, State::Extended);
    SetCrushEnabled(true);
}

void PistonComponent::RefusePush(LevelEntity& shield) {
    const auto animation = EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "retract",
                                                                           false, entity->StartDirection());
    // Jumps to the end of the retract animation, so the piston looks drawn in at once.
    if (animation)
        animation->SetTime(animation->Duration());
    shield.wallShieldComponent->AnimateHit();
}

void PistonComponent::Retract() {
    if (!paddle)
        return;
    const auto animation = entity->toggleEngineComponent->AnimateOff("retract", entity->StartDirection());
    SetStrokeProgress(animation.get(), PaddleOffPosition());
    if (IsRetracting() || IsRetracted())
        return;
    BeginStroke(State::Retracting, State::Retracted);
    SetCrushEnabled(false);
    // Reported at the start of the way back as well as in EndStroke(), since a retraction may cut
    // a push short.
    entity->environment->pushSystem->QueuePushComplete(paddle->entity);
}

void PistonComponent::BeginStroke(State stroke, State rest) {
    _state = stroke;
    paddlePositioner.reset();
    const Vector2 from = paddle->entity->WorldCenter();
    const Vector2 target = TargetPosition();
    if (VectorExtensions::EqualsWithTolerance(from, target, 4)) {
        _state = rest;
        return;
    }
    const float wholeStroke = static_cast<float>(2 * pushAnimationDurationInTicks);
    // Duration shrinks with the way left, so the speed stays the same. With the default of 8, a
    // whole tile takes 16 time-scaled ticks, and a stroke that turns round halfway takes 8.
    const int duration = FloatExtensions::RoundToInt(VectorExtensions::DistanceTo(from, target) * wholeStroke);
    paddlePositioner.emplace(InSpace(from), InSpace(target), static_cast<float>(duration), EaseFunction::Linear);
}

void PistonComponent::SetStrokeProgress(TrackEntry* animation, Vector2 target) const {
    if (animation) {
        const float wayToGo = VectorExtensions::DistanceTo(paddle->entity->WorldCenter(), target);
        // A full stroke is one tile long, so the way left is also the share of the animation left:
        // with 0.25 tiles to go, it starts at 75 percent.
        animation->SetTime((1 - wayToGo) * animation->Duration());
    }
}

void PistonComponent::SetCrushEnabled(bool isEnabled) {
    paddle->entity->collisionComponent->isCrushEnabled = isEnabled;
}

void PistonComponent::SyncedUpdate(int, int timeScaledTicks) {
    // Taken before the stroke can end below. Otherwise IsPushing() would turn false in the very
    // update that finishes the push.
    _stateBefore = _state;
    if (paddlePositioner)
        paddlePositioner->Update(static_cast<float>(timeScaledTicks));
    UpdatePaddlePosition();
}

void PistonComponent::UpdatePaddlePosition() {
    if (!paddle)
        return;
    if (paddlePositioner) {
        // The piston itself may be moving, so the end of the stroke is worked out anew each time.
        paddlePositioner->end = InSpace(TargetPosition());
        if (paddlePositioner->IsComplete())
            EndStroke();
    }

    // If the stroke has just ended, the positioner is gone and the paddle is put exactly on its
    // target, which is the same for a stroke and the rest state that follows it.
    Vector2 position = TargetPosition();
    if (paddlePositioner) {
        // An update by zero ticks reads the current position without advancing the stroke.
        const Vector3 onTheWay = paddlePositioner->Update(0);
        position = {onTheWay.x, onTheWay.y};
    }
    if (!VectorExtensions::EqualsWithTolerance(paddle->entity->WorldCenter(), position, 4))
        paddle->entity->positionTracker->UpdatePosition(position);
}

void PistonComponent::UpdatePaddleTileObject() {
    if (!paddle)
        return;
    LevelEntity& paddleEntity = *paddle->entity;
    paddleEntity.tileObject->startRotation = entity->tileObject->startRotation;
    entity->environment->UpdateStartCoordinate(paddleEntity, PaddleStartCoordinate());
    if (paddlePositioner)
        EndStroke();
    UpdatePaddlePosition();
}

void PistonComponent::EndStroke() {
    paddlePositioner.reset();
    // Called only while a positioner exists, so the state is Pushing or Retracting here.
    _state = _state == State::Pushing ? State::Extended : State::Retracted;
    SetCrushEnabled(false);
    entity->environment->pushSystem->QueuePushComplete(paddle->entity);
}

// -- Positions

Coordinate PistonComponent::PaddleOnCoordinate() const {
    return entity->tileObject->startCoordinate.CoordinateInDirection(entity->StartDirection());
}

Coordinate PistonComponent::PaddleStartCoordinate() const {
    return entity->StartsOn() ? PaddleOnCoordinate() : entity->tileObject->startCoordinate;
}

Vector2 PistonComponent::PaddleOnPosition() const {
    return PaddleOffPosition() + DirectionExtensions::ToVector2(entity->StartDirection());
}

Vector2 PistonComponent::PaddleOffPosition() const {
    return entity->WorldCenter();
}

Vector2 PistonComponent::TargetPosition() const {
    // A stroke already aims at the place where its rest state will hold the paddle.
    return _state == State::Pushing || _state == State::Extended ? PaddleOnPosition() : PaddleOffPosition();
}

} // namespace warren
