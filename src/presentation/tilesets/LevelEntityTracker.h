#pragma once

#include "level/IEntityTracker.h"

namespace warren {

class LevelEntity;
class LevelEnvironment;

// Lets tile sets examine a running level: its remaining objects, on the cells where they started.
class LevelEntityTracker final : public IEntityTracker {
public:
    explicit LevelEntityTracker(const LevelEnvironment& environment) : _environment(environment) {}

    // Never null. Valid until the next call.
    const std::shared_ptr<Tile>& TileAtCoordinate(Coordinate coordinate) const override;

    bool AreGroundsLinked(const TileObject& ground, const TileObject& other) const override;
    const PositionalMovement* GetPositionalMovement(const TileObject& object) const override;
    bool HasPositionalMovement(const TileObject& object) const override;

    // Null if the object has been removed.
    const LevelEntity* EntityOf(const TileObject& object) const;

private:
    const LevelEnvironment& _environment;
    mutable std::shared_ptr<Tile> _tile;
};

} // namespace warren
