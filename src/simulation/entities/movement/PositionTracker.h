#pragma once

#include "core/Coordinate.h"
#include "simulation/entities/EntityComponent.h"

#include <optional>
#include <string>

namespace warren {

// Every move of an entity goes through here, so that positions are rounded alike on every machine. Tells the followers
// when the entity has come to another cell.
class PositionTracker final : public EntityComponent, public ISyncedUpdatable {
public:
    void TakeSlots(ComponentSlots& slots) override { Take(slots.positionTracker, this); }
    int PoolPriority() const override { return PoolPriority::PositionTracker; }
    void OnPool() override;
    void OnUnpooled() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override;

    // Rounded to 4 decimals.
    void UpdatePosition(Vector2 position);

    // Since the start of the tick.
    Vector2 LastFrameTranslation() const;
    // After a jump.
    void ClearTranslation();
    bool HasTranslation() const; // one too small to see doesn't count
    Direction TranslationDirection() const;
    Direction8 TranslationDirection8() const;
    bool IsTranslatingTowards(Vector2 position) const;
    bool IsTranslatingTowards(const LevelEntity& other) const;

private:
    void WakeSeated() const;
    int CurrentTick() const;
    // By followers.
    bool IsKnownAt(Vector2 position) const;
    bool HasEnteredCell(Coordinate coordinate) const;

    std::optional<Vector2> _positionBeforeTick; // in which it moved last
    int _tickOfMove = 0;
    std::optional<Coordinate> _lastNearestCoordinate; // as followers know it
};

} // namespace warren
