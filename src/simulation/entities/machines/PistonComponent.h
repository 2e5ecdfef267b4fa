#pragma once

#include "core/Coordinate.h"
#include "core/Easer.h"
#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/LevelEntity.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

class PaddleComponent;
class TrackEntry;

// Pushes its paddle one tile out and draws it back. The paddle is an entity of its own, which exists as long as the
// piston is in the level. If the paddle is destroyed, the piston stops working.
class PistonComponent : public EntityComponent,
                        public ISyncedUpdatable,
                        public IEnvironmentAddListener,
                        public IEnvironmentRemoveListener {
public:
    enum class State { Retracted, Pushing, Extended, Retracting };

    std::string paddleName = "paddle";
    int pushAnimationDurationInTicks = 8; // duration of a full stroke, in ticks

    // The current movement of the paddle; empty while the paddle is at rest.
    std::optional<VectorEaser> paddlePositioner;
    PaddleComponent* paddle = nullptr;

    static const Record<PistonComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.pistonComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;
    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;

    // Whether the piston has lost its paddle.
    bool IsBroken() const { return !paddle && entity->IsInEnvironment(); }

    void Push();
    void Retract();

    bool IsExtended() const { return _state == State::Extended; }
    bool IsRetracted() const { return _state == State::Retracted; }
    bool IsRetracting() const { return _state == State::Retracting; }
    // Stays true until the end of the tick in which the stroke ends.
    bool IsPushing() const { return _state == State::Pushing || _stateBefore == State::Pushing; }

    Coordinate PaddleOnCoordinate() const;
    Coordinate PaddleStartCoordinate() const;
    Vector2 PaddleOnPosition() const;
    Vector2 PaddleOffPosition() const;

    // Moves the paddle to its place, even if the piston itself is being moved.
    void UpdatePaddlePosition();
    // Moves the paddle immediately to the place that the changed tile object specifies. Used in the builder, where no
    // ticks pass.
    void UpdatePaddleTileObject();

private:
    void CreatePaddle(LevelEnvironment& environment);
    void OnPaddleDestroyed();

    void RefusePush(LevelEntity& shield);
    // Starts to push the paddle out or to draw it back. If the paddle is already at its destination, the state becomes
    // `rest` immediately.
    void BeginStroke(State stroke, State rest);
    void EndStroke();
    void SetCrushEnabled(bool isEnabled);
    // Skips the part of the animation that corresponds to the current position of the paddle.
    void SetStrokeProgress(TrackEntry* animation, Vector2 target) const;
    Vector2 TargetPosition() const;

    State _state = State::Retracted;
    State _stateBefore = State::Retracted; // state at the start of this tick
    Subscription _paddleDestruction;
};

} // namespace warren
