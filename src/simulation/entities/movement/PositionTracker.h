#pragma once

#include "core/Coordinate.h"
#include "simulation/entities/EntityComponent.h"

#include <optional>
#include <string>

namespace warren {

// Sets and tracks the position of an entity. All movement must go through here, so that positions are rounded alike on
// every machine. Notifies the follow system when the entity has entered another cell.
class PositionTracker final : public EntityComponent, public ISyncedUpdatable {
public:
    void TakeSlots(ComponentSlots& slots) override { Take(slots.positionTracker, this); }
    int PoolPriority() const override { return PoolPriority::PositionTracker; }
    void OnPool() override;
    void OnUnpooled() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override;

    // Moves the entity. Rounds the position to 4 decimals.
    void UpdatePosition(Vector2 position);

    // How far the entity has moved since the start of the tick.
    Vector2 LastFrameTranslation() const;
    // Call this after placing the entity somewhere, so that it doesn't count as movement.
    void ClearTranslation();
    bool HasTranslation() const; // false for very small movements
    Direction TranslationDirection() const;
    Direction8 TranslationDirection8() const;
    bool IsTranslatingTowards(Vector2 position) const;
    bool IsTranslatingTowards(const LevelEntity& other) const;

private:
    void WakeCentred() const;
    int CurrentTick() const;
    // Whether the follow system already knows that the entity is in this cell.
    bool IsKnownAt(Vector2 position) const;
    bool HasEnteredCell(Coordinate coordinate) const;

    std::optional<Vector2> _positionBeforeTick; // position before the last tick in which the entity moved
    int _tickOfMove = 0;
    std::optional<Coordinate> _lastNearestCoordinate; // the last cell that was reported to the follow system
};

} // namespace warren
