#pragma once

#include "core/Coordinate.h"
#include "core/Easer.h"
#include "simulation/entities/EntityComponent.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

// A request to slide to a position. The easing system starts it at the end of the tick; until then its
// destination can already be queried.
struct QueuedEase {
    float timeScaledTicks = 0;
    Vector2 startPosition;
    Vector2 endPosition;
    std::function<void()> onComplete;
    EaseFunction easeFunction = EaseFunction::Linear;

    float Distance() const;
    VectorEaser ToEaser() const;
};

// Slides an entity smoothly to a position, for example onto its tile, down into water or along a river.
class EasingComponent final : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    static constexpr int MinDurationInTicks = 6;
    static constexpr int MaxDurationInTicks = 12;

    // If true, a new entity stays where it was placed, instead of sliding to the centre of its tile.
    bool preventEaseOnAdd = false;

    // If true, the component gets no updates while there is nothing to ease.
    bool stopUpdates = false;

    static const Record<EasingComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.easingComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override {} // nothing to enable again, because destruction leaves this component enabled
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_isEasing || _positioner.IsComplete(); }
    bool ShouldStopUpdates() override;
    int32_t StateHash() const override;
    std::string StateDescription() const override;

    // Called by the easing system only; other code calls QueueEaseIntoPosition().
    void Ease(QueuedEase ease);
    void StopEasing();

    // Stops the updates as soon as the entity has come to rest.
    void StopUpdates();

    bool IsEasing() const { return _isEasing; }

    // Start, end and direction of the queued ease if there is one, otherwise of the running ease.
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

// True even if the ease is only queued and hasn't started.
bool IsEasingIntoPosition(const LevelEntity* entity);
bool IsEasingIntoPosition(const LevelEntity* entity, Vector2 position);

// Grows with the distance to `position`: from 6 time-scaled ticks for half a tile or less to 12 for a tile or more.
int EaseDurationInTicks(const LevelEntity& entity, Vector2 position);

// These functions stop the running ease and queue a new one. If the entity is already at the destination, they queue
// nothing and return false.
bool QueueEaseIntoPosition(LevelEntity& entity, Vector2 position, EaseFunction easeFunction,
                           std::optional<int> tickDuration = {}, std::function<void()> onComplete = {});
bool QueueEaseIntoCoordinate(LevelEntity& entity, Coordinate coordinate, std::optional<int> tickDuration = {},
                             std::function<void()> onComplete = {});
bool QueueEaseIntoNearestCoordinate(LevelEntity& entity, std::optional<int> tickDuration = {},
                                    std::function<void()> onComplete = {});

} // namespace EasingComponentExtensions

} // namespace warren
