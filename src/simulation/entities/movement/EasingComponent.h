#pragma once

#include "core/Coordinate.h"
#include "core/Easer.h"
#include "simulation/entities/EntityComponent.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

// A wish to slide to a place that begins at the easing system's turn. It can be asked where it will lead before that.
struct QueuedEase {
    float timeScaledTicks = 0;
    Vector2 startPosition;
    Vector2 endPosition;
    std::function<void()> onComplete;
    EaseFunction easeFunction = EaseFunction::Linear;

    VectorEaser ToEaser() const;
};

// Slides an entity into a place: onto its tile, down into water, along a river.
class EasingComponent final : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    static constexpr int MinDurationInTicks = 6;
    static constexpr int MaxDurationInTicks = 12;

    // Appears where it is put, not on the middle of its tile.
    bool preventEaseOnAdd = false;

    // Leaves the ticks while there is nothing to ease.
    bool stopUpdates = false;

    static const Record<EasingComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.easingComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override {} // what destruction switches off elsewhere goes on easing here
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_isEasing || _positioner.IsComplete(); }
    bool ShouldStopUpdates() override;
    int32_t StateHash() const override;
    std::string StateDescription() const override;

    // For the easing system; others queue an ease.
    void Ease(QueuedEase ease);
    void StopEasing();

    // As soon as it has come to rest.
    void StopUpdates();

    bool IsEasing() const { return _isEasing; }

    // Of the queued ease, or else of the running one.
    Vector2 EaseStartPosition() const;
    Vector2 EaseEndPosition() const;
    Direction EaseDirection() const;
    Vector2 FuturePosition(float ticksFromNow) const;
    float TicksUntilComplete() const;

private:
    VectorEaser NextEaser() const;

    bool _isEasing = false;
    VectorEaser _positioner;
    std::function<void()> _onComplete;
    bool _originalStopUpdates = false;
};

namespace EasingComponentExtensions {

// Also while the ease only waits for its turn.
bool IsEasingIntoPosition(const LevelEntity* entity);
bool IsEasingIntoPosition(const LevelEntity* entity, Vector2 position);

// 6 time-scaled ticks for half a tile or less, 12 for a tile or more.
int EaseDurationInTicks(const LevelEntity& entity, Vector2 position);

// These end the running ease. False, with nothing queued, when the entity is there already.
bool QueueEaseIntoPosition(LevelEntity& entity, Vector2 position, EaseFunction easeFunction,
                           std::optional<int> tickDuration = {}, std::function<void()> onComplete = {});
bool QueueEaseIntoCoordinate(LevelEntity& entity, Coordinate coordinate, std::optional<int> tickDuration = {},
                             std::function<void()> onComplete = {});
bool QueueEaseIntoNearestCoordinate(LevelEntity& entity, std::optional<int> tickDuration = {},
                                    std::function<void()> onComplete = {});

} // namespace EasingComponentExtensions

} // namespace warren
