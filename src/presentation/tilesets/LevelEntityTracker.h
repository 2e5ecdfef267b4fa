#pragma once

#include "level/IEntityTracker.h"

namespace warren {

class LevelEntity;
class LevelEnvironment;

// A running level as its tile sets see it: the objects that are left, by the cells where they started.
class LevelEntityTracker final : public IEntityTracker {
public:
    explicit LevelEntityTracker(const LevelEnvironment& environment) : _environment(environment) {}

    // Good until the next call. Never null.
    const std::shared_ptr<Tile>& TileAtCoordinate(Coordinate coordinate) const override;

    bool AreGroundsLinked(const TileObject& ground, const TileObject& other) const override;
    const PositionalMovement* GetPositionalMovement(const TileObject& object) const override;
    bool HasPositionalMovement(const TileObject& object) const override;

    // Null for an object that has gone.
    const LevelEntity* EntityOf(const TileObject& object) const;

private:
    const LevelEnvironment& _environment;
    mutable std::shared_ptr<Tile> _tile;
};

} // namespace warren
