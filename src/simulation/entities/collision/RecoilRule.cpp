/*
 * Works out, for one side of a collision, whether the other entity must turn back. ShouldRecoil()
 * wraps each entity in a Side, which reads its step, movement and landing once on construction,
 * and a Meeting then runs its rules over the pair until one of them gives an answer. The early
 * rules deal with shared ground, easing, pushes and saws. The later ones depend on whether both
 * entities head for the same landing, and the distance to it decides when nothing else has.
 */
#include "simulation/entities/collision/RecoilRule.h"

#include "core/VectorExtensions.h"
#include "core/VectorHelper.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/collision/ColliderInfo.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/SawComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <optional>

namespace warren {

namespace {

using namespace MovementComponentExtensions;
using DirectionExtensions::Opposite;
using EasingComponentExtensions::IsEasingIntoPosition;
using GroundComponentExtensions::IsGround;
using GroundedComponentExtensions::GroundEntityToCenterTo;
using PositionalMovementComponentExtensions::HasActivePositionalMovement;

// One of the two entities that collide.
struct Side {
    LevelEntity& entity;
    ColliderInfo info;
    const MoveOperation* move;
    LevelEntity* landing; // where the entity's step ends, or the ground on which it stands

    // Members are initialized in the order of their declaration, so `move` must stay declared
    // before `landing`, which reads it.
    explicit Side(LevelEntity& of)
        : entity(of), info(of), move(CurrentMoveOperation(&of)),
          landing(move ? move->ProjectedLandingEntity() : GroundEntityToCenterTo(&of, false)) {}

    bool Is(MoveOperation::Type type) const { return move && move->type == type; }
    bool IsRecoiling() const { return Is(MoveOperation::Type::Recoil); }
    bool IsMovedBy(const Side& other) const { return move && move->mover == &other.entity; }
    LevelEntity* Ground() const { return GroundEntityToCenterTo(&entity, false); }
};

float DistanceBetween(const LevelEntity& entity, Vector2 position) {
    return VectorExtensions::DistanceTo(entity.WorldCenter(), position);
}

// Being on the pusher's list isn't enough. The pushed entity's current or queued step must also
// name the pusher as its mover, and a pusher that slips doesn't count.
bool IsPushing(const Side& pusher, const Side& pushed) {
    if (!pusher.entity.pushComponent || !pusher.entity.pushComponent->IsPushing(pushed.entity))
        return false;
    const MoveOperation* queued = QueuedMoveOperation(&pushed.entity);
    return (pushed.IsMovedBy(pusher) || (queued && queued->mover == &pusher.entity)) &&
           !pusher.Is(MoveOperation::Type::Slip);
}

// Builds the step only to ask whether the other entity would accept it, without starting the push.
// The temporary shared pointer lives until the end of the full expression, so the raw pointer
// stays valid during the call.
bool WillPush(const Side& pusher, const Side& pushed) {
    const PushComponent* push = pusher.entity.pushComponent;
    MovementComponent* movement = pushed.entity.movementComponent;
    return push && movement && push->ShouldPushEntity(pushed.entity) &&
           movement->ShouldQueueMoveOperation(push->MoveOperationForPush(pushed.entity).get());
}

bool AreSawsOnCrossingWays(const LevelEntity& a, const LevelEntity& b) {
    return a.sawComponent && b.sawComponent &&
           VectorHelper::GetRaysIntersect(a.WorldCenter(), a.sawComponent->DirectionVector(), b.WorldCenter(),
                                          b.sawComponent->DirectionVector());
}

// Without a step, the translation of the last frame serves as a forecast for one more frame: an
// entity at (10, 4) that has just moved by (0.5, 0) is expected at (10.5, 4).
Vector2 NextPosition(const Side& side) {
    return side.move ? ProjectedLandingPosition(&side.entity)
                     : side.entity.WorldCenter() + side.entity.positionTracker->LastFrameTranslation();
}

bool IsOnWay(const Side& side, Vector2 end, const LevelEntity& other) {
    return other.mainCollider &&
           other.environment->overlapWorld.IsAlong(other.mainCollider->Id(), side.entity.WorldCenter(), end);
}

// Requires a movement component. Callers first check that the entity is recoiling, so it has a
// current step.
bool HasUnfinishedLastMove(const LevelEntity& entity) {
    const MoveOperationPtr& last = entity.movementComponent->lastMoveOperation;
    return last && last->positionEaser && !last->positionEaser->IsComplete();
}

// Decides whether `other` recoils from `self`. The rules are checked in order of priority. A rule that returns nothing
// leaves the decision to the rules after it.
struct Meeting {
    const Side self;
    const Side other;

    Meeting(LevelEntity& entity, LevelEntity& otherEntity) : self(entity), other(otherEntity) {}

    bool ShouldOtherRecoil() const {
        // An entity that `self` is already throwing back must not recoil from it a second time.
        if (other.IsRecoiling() && other.IsMovedBy(self))
            return false;
        if (StandOnSameGround())
            return true;
        if (IsEasingIntoPosition(&self.entity) && IsEasingIntoPosition(&other.entity))
            return ShouldRecoilWhileEasing();
        // A push under way needs its own test, because IsRunningInto() refuses an entity that is
        // already on the pusher's list, and WillPush() may then say no.
        if (IsPushing(other, self) || IsPushing(self, other))
            return false;
        if (AreSawsOnCrossingWays(self.entity, other.entity))
            return true;
        if (WillPush(self, other) || WillPush(other, self))
            return false;
        if (const auto response = ShouldRecoilOnWay())
            return *response;
        // An attacker that is about to destroy `self` keeps going instead of bouncing off its
        // target.
        if (other.entity.attackComponent && other.entity.attackComponent->IsQueuedToDestroyEntity(self.entity))
            return false;
        // Past this point both landings are the same and not null, which the distance test at the
        // end relies on when it dereferences self.landing.
        if (!HaveSameLanding() || !self.entity.movementComponent)
            return ShouldRecoilFromOtherGround();
        if (const auto response = ShouldRecoilOnSameLanding())
            return *response;
        // If `self` is 6 away and `other` 9, then 6 <= 9 makes `other` recoil. In the call with
        // the sides swapped, 9 <= 6 fails, so the nearer one goes on.
        return IsSelfNearerTo(self.landing->WorldCenter());
    }

    bool HaveSameLanding() const { return self.landing && self.landing == other.landing; }

    // Neither may have a step: an entity that is leaving the shared ground is left to the later
    // rules.
    bool StandOnSameGround() const {
        const LevelEntity* ground = CurrentLandingEntity(&self.entity);
        return ground && ground == CurrentLandingEntity(&other.entity) && !self.move && !other.move;
    }

    // Also true if both entities are equally near, so that both recoil.
    bool IsSelfNearerTo(Vector2 position) const {
        return DistanceBetween(self.entity, position) <= DistanceBetween(other.entity, position);
    }

    bool ShouldRecoilWhileEasing() const {
        const Vector2 selfEnd = self.entity.easingComponent->EaseEndPosition();
        const Vector2 otherEnd = other.entity.easingComponent->EaseEndPosition();
        if (VectorExtensions::EqualsWithTolerance(selfEnd, otherEnd, 4))
            return IsSelfNearerTo(selfEnd);
        // With separate destinations, `other` can only recoil if it heads for `self` and the two
        // don't move in the same direction.
        if (!other.info.IsMovingTowards(self.entity) || self.info.movementDirection == other.info.movementDirection)
            return false;
        // Each distance is what that entity still has to ease. With 3 left for `self` and 8 for
        // `other`, `other` recoils, since it is further from finishing.
        return DistanceBetween(self.entity, selfEnd) <= DistanceBetween(other.entity, otherEnd);
    }

    // Only makes a decision if both entities can move and one of them is in the other's way. Otherwise returns nothing.
    std::optional<bool> ShouldRecoilOnWay() const {
        if (!IsMovementComponentEnabled(&self.entity) || !IsMovementComponentEnabled(&other.entity))
            return {};

        const Vector2 selfEnd = NextPosition(self);
        // Two entities that move the same way to different landings aren't competing for the end
        // of the step of `self`, even if `other` moves towards it. They stay with this rule, while
        // real competitors are left to the later ones.
        const bool isBehind = self.info.movementDirection == other.info.movementDirection && !HaveSameLanding();
        if (other.info.IsMovingTowards(selfEnd) && !isBehind)
            return {};

        // When `other` is off the way of `self`, the answer is final, and false also ends the
        // search through the rules. `other` then recoils only if `self` is in its way and isn't a
        // standing `other` from which `self` is moving away.
        if (!IsOnWay(self, selfEnd, other.entity)) {
            return IsOnWay(other, NextPosition(other), self.entity) &&
                   (other.entity.isMoving || self.info.movementDirection == Direction::None ||
                    !self.info.IsMovingAwayFrom(other.entity));
        }
        if (other.IsMovedBy(self))
            return false;
        // From here on, `other` is in the way of `self`. A recoiling entity takes precedence
        // unless the one it meets has crushing enabled. `self` is tested first, so if both recoil
        // and neither can crush, `other` turns back.
        if (self.IsRecoiling() && !other.entity.collisionComponent->isCrushEnabled)
            return true;
        if (other.IsRecoiling() && !self.entity.collisionComponent->isCrushEnabled)
            return false;
        return {};
    }

    bool ShouldRecoilFromOtherGround() const {
        const LevelEntity* selfGround = self.Ground();
        const LevelEntity* otherGround = other.Ground();
        // An entity without a movement component can't stop its ground, so `other` isn't sent back
        // by something that is merely carried along.
        if (!self.entity.movementComponent && IsCarriedTowardsOther(selfGround))
            return false;
        // Entities at rest on touching pieces of ground are just neighbours and may stay in
        // contact.
        if (!self.entity.isMoving && !other.entity.isMoving && selfGround && otherGround &&
            selfGround->environment->overlapWorld.AreTouching(selfGround->mainCollider->Id(),
                                                              otherGround->mainCollider->Id()))
            return false;

        // Neither entity can move by itself. If the ground of `other` carries it towards `self`, `other` recoils, so
        // that the ground turns back.
        if (!self.entity.movementComponent && !other.entity.movementComponent && otherGround &&
            !HasActivePositionalMovement(&other.entity))
            return HasActivePositionalMovement(otherGround) && other.info.IsMovingTowards(self.entity);

        // ShouldGroundRecoil() only matters when both entities are ground. Any other pair recoils
        // as soon as `other` isn't staying away.
        return !IsOtherStayingAway(otherGround) &&
               (!IsGround(&self.entity) || !IsGround(&other.entity) || ShouldGroundRecoil());
    }

    bool IsCarriedTowardsOther(const LevelEntity* selfGround) const {
        if (!HasActivePositionalMovement(selfGround) || !self.info.IsMovingTowards(other.entity))
            return false;
        const LevelEntity* otherLanding = CurrentLandingEntity(&other.entity);
        if (!otherLanding)
            otherLanding = GroundEntityToCenterTo(&other.entity, true);
        // If the grounds are linked, the exception for carried entities doesn't apply, and the
        // caller goes on with its remaining tests.
        return !LinkableComponentExtensions::IsLinkedTo(otherLanding, selfGround);
    }

    // Whether `other` isn't coming towards `self`: it waits on ground that doesn't come closer, or it moves away.
    bool IsOtherStayingAway(const LevelEntity* otherGround) const {
        if (!self.entity.movementComponent && IsMovementComponentEnabled(&other.entity) && !other.entity.isMoving &&
            (!otherGround || !otherGround->IsMovingTowards(self.entity)))
            return true;
        if (other.info.IsMovingAwayFrom(self.entity))
            return true;

        const LevelEntity* selfLanding = ProjectedLandingEntity(&self.entity);
        // Opposite directions are excluded because an entity between `self` and its landing can
        // move away from that landing and still come straight at `self`.
        return other.entity.movementComponent && other.entity.movementComponent->IsMoving() && selfLanding &&
               self.info.movementDirection != Opposite(other.info.movementDirection) &&
               other.entity.IsMovingAwayFrom(*selfLanding);
    }

    bool ShouldGroundRecoil() const {
        const Direction selfDirection = self.info.movementDirection;
        const Direction otherDirection = other.info.movementDirection;
        if (selfDirection == Direction::None || otherDirection == Direction::None ||
            selfDirection == Opposite(otherDirection))
            return true;
        // If both go east, `other` recoils only if `self` lies to the east of it. The one behind
        // turns back and the one ahead goes on.
        if (selfDirection == otherDirection)
            return other.entity.DirectionTowards(self.entity) == selfDirection;

        // The entities move at right angles to each other. `other` recoils if `self` crosses the path in front of
        // `other`.
        const Vector2 selfWay = DirectionExtensions::ToVector2(selfDirection);
        // The stretch tested for `self` starts half a step behind its centre, so that a path it
        // has just begun to cross is still found.
        const Vector2 otherWay = DirectionExtensions::ToVector2(otherDirection);
        const Vector2 selfCenter = self.entity.WorldCenter();
        const Vector2 otherCenter = other.entity.WorldCenter();
        const auto crossing = VectorHelper::GetLineIntersection(selfCenter - selfWay * 0.5f, selfCenter + selfWay,
                                                                otherCenter, otherCenter + otherWay);
        // A crossing this close to the centre of `other` isn't in front of it. With `other` at
        // (20, 10) and a crossing at (21, 10), `self` runs into `other` itself, and `other`
        // doesn't recoil.
        return crossing && !VectorExtensions::EqualsWithTolerance(*crossing, otherCenter, 2);
    }

    // An entity that recoils onto a tile has priority over one that walks there, unless the walking entity caused the
    // recoil.
    std::optional<bool> ShouldRecoilOnSameLanding() const {
        // Walking means any movement that isn't a recoil, so a slip counts too.
        const bool isSelfWalking = self.entity.isMoving && !self.IsRecoiling();
        const bool isOtherWalking = other.entity.isMoving && !other.IsRecoiling();
        if (isSelfWalking && other.IsRecoiling() && other.IsMovedBy(self))
            return false;
        if (isOtherWalking && self.IsRecoiling() && self.IsMovedBy(other))
            return false;
        // This test and the next mirror each other: whichever side is recoiling onto the shared
        // landing keeps it, and the walking side turns back.
        if (isSelfWalking && other.IsRecoiling() && self.landing == ProjectedLandingEntity(&other.entity))
            return false;
        if (isOtherWalking && self.IsRecoiling() && other.landing == ProjectedLandingEntity(&self.entity))
            return true;
        // A standing entity gives way to a recoiling one whose last step still has an unfinished
        // position ease. The next test is the same rule with the sides swapped.
        if (!self.entity.isMoving && other.IsRecoiling() && HasUnfinishedLastMove(other.entity))
            return false;
        if (!other.entity.isMoving && self.IsRecoiling() && HasUnfinishedLastMove(self.entity))
            return true;
        if (self.IsRecoiling() && other.IsRecoiling()) {
            const bool hasSelfDirection = self.move->tileDirection != Direction::None;
            const bool hasOtherDirection = other.move->tileDirection != Direction::None;
            // If only one recoil has a tile direction, that entity bounces again. With None for
            // `self` and East for `other`, the result is true, and the swapped call gives false.
            // If both or neither have one, the distance decides.
            if (hasSelfDirection != hasOtherDirection)
                return hasOtherDirection;
        }
        return {};
    }
};

} // namespace

// Reads both entities afresh in each call, so a step that starts between the calls for the two
// sides can affect the second answer.
bool ShouldRecoil(LevelEntity& entity, LevelEntity& other) {
    return Meeting(entity, other).ShouldOtherRecoil();
}

} // namespace warren
