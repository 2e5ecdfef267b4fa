/*
 * Declares a source of random edits whose private helpers each prepare one sort of operation or
 * one of its parts.
 */
#pragma once

#include "Chance.h"

#include "builder/operations/BuilderOperation.h"
#include "level/TileObject.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class BuilderManager;

// Random edits of the current level, including unusual ones.
class RandomOperations {
public:
    RandomOperations(BuilderManager& manager, Random& random, const std::vector<std::string>& names)
        : _manager(manager), _random(random), _names(names) {}

    // The caller owns the result and decides whether to apply it. It is never null for the
    // operations built here with make_unique.
    std::unique_ptr<BuilderOperation> Any();

    Coordinate AnyCell();
    TileObjectPtr AnyObject();

private:
    std::unique_ptr<BuilderOperation> Placing();
    std::unique_ptr<BuilderOperation> MovingTiles();
    std::unique_ptr<BuilderOperation> ToggledLink(const TileObject& object);
    std::optional<PositionalMovement> AnyMovement();
    std::optional<ContainedTileObject> AnyContent();
    TileObjectPtr AnyOf(ObstacleType type);
    TileObjectPtr AnyGround();

    BuilderManager& _manager;
    Random& _random;
    Chance _chance{_random};
    // Must not be empty, as Placing and AnyContent choose from it.
    const std::vector<std::string>& _names;
};

} // namespace warren
