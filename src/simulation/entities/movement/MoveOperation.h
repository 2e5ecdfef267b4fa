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

// One step of an entity from tile to tile. Created by the MoveOperationFactory and queued in the entity's
// MovementComponent, which runs one step at a time.
struct MoveOperation {
    enum class Type : int16_t { None, Move, Recoil, Slip };

    // What a new step does to the running one: finish it early ("rush" it) or cancel it.
    enum class AddToQueueBehaviour { None, RushCurrent, CancelCurrent };

    // What happens automatically at the end of a step: the entity passes through a hole, slips on over ice,
    // or enters an open portal.
    enum class Sequel { None, Hole, Slip, Portal };

    // The ways in which a new step may end this one early.
    enum QueueTenancyOption : unsigned { CanBeRushed = 1, CanBeCancelled = 2 };

    // Lengths in tiles. A step is one tile long, but can become as long as a tile's diagonal if its
    // target ground moves sideways.
    static constexpr float Length = 1;
    static constexpr float Reach = Length * 1.4142f;

    LevelEntity* entity = nullptr;
    Type type = Type::None;
    Direction tileDirection = Direction::None; // None if a recoil returns the entity to the tile that it came from
    int32_t timeScaledTickDuration = 0;
    std::string_view baseAnimationName; // points to a string literal; empty for no animation

    unsigned queueTenancyOptions = 0;
    AddToQueueBehaviour addToQueueBehaviour = AddToQueueBehaviour::None;

    LevelEntity* mover = nullptr; // the entity that caused the step: itself, its pusher, or what it recoils from
    bool isBeingPushed = false;

    std::optional<VectorEaser> positionEaser; // set when the step starts
    std::optional<MoveLanding> fromLanding;
    std::optional<MoveLanding> projectedLanding;

    // Raised when the step has reached its end, but not if it was cancelled.
    Event<> onComplete;

    LevelEntity* ProjectedLandingEntity() const { return projectedLanding ? projectedLanding->Ground() : nullptr; }
    LevelEntity* FromLandingEntity() const { return fromLanding ? fromLanding->Ground() : nullptr; }

    bool IsRushable() const { return queueTenancyOptions & CanBeRushed; }
    bool IsCancelable() const { return queueTenancyOptions & CanBeCancelled; }
    bool ShouldRushCurrentMove() const { return addToQueueBehaviour == AddToQueueBehaviour::RushCurrent; }
    bool ShouldCancelCurrentMove() const { return addToQueueBehaviour == AddToQueueBehaviour::CancelCurrent; }

    bool IsProjectedOffLand() const;

    // What happens automatically at the end of the step. Depends on the ground there.
    Sequel FindSequel() const;
    bool ShouldSlipOnComplete() const;

    // Whether the step takes as long in slow time as at normal speed. True for the player and for objects, but not for
    // enemies.
    bool ShouldUseConstantTimeScale() const;

    // Where the end of the step will be after this time. It may move together with the ground there.
    Vector2 ExpectedEndPosition(float timeScaledTicksFromNow) const;

    // Moves the start of the step to the current position of the ground that the entity stands on. Changes nothing for
    // a recoil, which starts at the entity's own position.
    void UpdateStartPosition();

    // Moves the entity by the given number of time-scaled ticks.
    void Advance(int ticks);

    int32_t StateHash() const;
    std::string Description() const;
};

inline constexpr EnumName MoveOperationTypeNames[] = {{"None", 0}, {"Move", 1}, {"Recoil", 2}, {"Slip", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<MoveOperation::Type> = MoveOperationTypeNames;

using MoveOperationPtr = std::shared_ptr<MoveOperation>;
using MoveOperationEvent = Event<MoveOperation&>;

} // namespace warren
