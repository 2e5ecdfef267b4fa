#pragma once

#include "core/Direction.h"
#include "core/Easer.h"
#include "engine/Event.h"
#include "simulation/entities/movement/MoveLanding.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// One step of an entity from tile to tile. Made by the MoveOperationFactory, queued at the entity's MovementComponent,
// which runs at most one at a time.
struct MoveOperation {
    enum class Type : int16_t { None, Move, Recoil, Slip };

    // What a new step asks of the one that runs: to be rushed to its end, or to be cancelled.
    enum class AddToQueueBehaviour { None, RushCurrent, CancelCurrent };

    // What follows by itself once a step has reached its end: the way on through a hole, another step on slippery
    // ground, or what an open portal does.
    enum class Sequel { None, Hole, Slip, Portal };

    // What a running step lets a new one do to it.
    enum QueueTenancyOption : unsigned { CanBeRushed = 1, CanBeCancelled = 2 };

    // In tiles. Ground that moves aside can draw the end as far as a diagonal tile.
    static constexpr float Length = 1;
    static constexpr float Reach = Length * 1.4142f;

    LevelEntity* entity = nullptr;
    Type type = Type::None;
    Direction tileDirection = Direction::None; // None for a recoil back onto the tile that the entity came from
    int32_t timeScaledTickDuration = 0;
    std::string_view baseAnimationName; // a constant text; empty for none

    unsigned queueTenancyOptions = 0;
    AddToQueueBehaviour addToQueueBehaviour = AddToQueueBehaviour::None;

    LevelEntity* mover = nullptr; // who caused it: the entity itself, who pushes it, or what it recoils from
    bool isBeingPushed = false;

    std::optional<VectorEaser> positionEaser; // from the moment it begins
    std::optional<MoveLanding> fromLanding;
    std::optional<MoveLanding> projectedLanding;

    // It has reached its end; not raised when it is cancelled.
    Event<> onComplete;

    LevelEntity* ProjectedLandingEntity() const { return projectedLanding ? projectedLanding->Ground() : nullptr; }
    LevelEntity* FromLandingEntity() const { return fromLanding ? fromLanding->Ground() : nullptr; }

    bool IsRushable() const { return queueTenancyOptions & CanBeRushed; }
    bool IsCancelable() const { return queueTenancyOptions & CanBeCancelled; }
    bool ShouldRushCurrentMove() const { return addToQueueBehaviour == AddToQueueBehaviour::RushCurrent; }
    bool ShouldCancelCurrentMove() const { return addToQueueBehaviour == AddToQueueBehaviour::CancelCurrent; }

    bool IsProjectedOffLand() const;

    // By the ground on which it ends.
    Sequel FindSequel() const;
    bool ShouldSlipOnComplete() const;

    // Slow time slows enemies, but neither the player nor things.
    bool ShouldUseConstantTimeScale() const;

    // Of the landing, which may lie on moving ground.
    Vector2 ExpectedEndPosition(float timeScaledTicksFromNow) const;

    // Begins at the ground that the entity stands on, wherever that has moved. A recoil begins where the entity is.
    void UpdateStartPosition();

    // Moves the entity along.
    void Advance(int ticks);

    int32_t StateHash() const;
    std::string Description() const;
};

inline constexpr EnumName MoveOperationTypeNames[] = {{"None", 0}, {"Move", 1}, {"Recoil", 2}, {"Slip", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<MoveOperation::Type> = MoveOperationTypeNames;

using MoveOperationPtr = std::shared_ptr<MoveOperation>;
using MoveOperationEvent = Event<MoveOperation&>;

} // namespace warren
