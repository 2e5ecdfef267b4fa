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

// Pushes its paddle one tile out and draws it back. The paddle is an entity of its own, which lives as long as the
// piston is in the level; when it is destroyed, the piston is dead.
class PistonComponent : public EntityComponent,
                        public ISyncedUpdatable,
                        public IEnvironmentAddListener,
                        public IEnvironmentRemoveListener {
public:
    enum class State { Retracted, Pushing, Extended, Retracting };

    std::string paddleName = "paddle";
    int pushAnimationDurationInTicks = 8; // of a whole stroke

    // The stroke under way.
    std::optional<VectorEaser> paddlePositioner;
    PaddleComponent* paddle = nullptr;

    static const Record<PistonComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.pistonComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;
    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;

    // Without its paddle.
    bool IsBroken() const { return !paddle && entity->IsInEnvironment(); }

    void Push();
    void Retract();

    bool IsExtended() const { return _state == State::Extended; }
    bool IsRetracted() const { return _state == State::Retracted; }
    bool IsRetracting() const { return _state == State::Retracting; }
    // Until the end of the tick in which the stroke ends.
    bool IsPushing() const { return _state == State::Pushing || _stateBefore == State::Pushing; }

    Coordinate PaddleOnCoordinate() const;
    Coordinate PaddleStartCoordinate() const;
    Vector2 PaddleOnPosition() const;
    Vector2 PaddleOffPosition() const;

    // Keeps the paddle where the piston wants it, also when the piston itself is carried along.
    void UpdatePaddlePosition();
    // In the builder, where no tick ends a stroke: the paddle begins where the piston's object wants it now.
    void UpdatePaddleTileObject();

private:
    void CreatePaddle(LevelEnvironment& environment);
    void OnPaddleDestroyed();

    void RefusePush(LevelEntity& shield);
    // The paddle goes to where the new state, or the one that follows it, wants it.
    void BeginStroke(State stroke, State rest);
    void EndStroke();
    void SetCrushEnabled(bool isEnabled);
    // As far on as the paddle is on its way.
    void SetStrokeProgress(TrackEntry* animation, Vector2 target) const;
    Vector2 TargetPosition() const;

    State _state = State::Retracted;
    State _stateBefore = State::Retracted; // at the start of this tick
    Subscription _paddleDestruction;
};

} // namespace warren
