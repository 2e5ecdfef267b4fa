#pragma once

#include "builder/operations/BuilderOperation.h"
#include "core/Coordinate.h"
#include "level/LevelContent.h"
#include "level/Tile.h"

#include <set>
#include <string>
#include <vector>

// What happens to whole tiles, with everything on them.
namespace warren {

class LevelDefinition;

class EraseTilesOperation final : public BuilderOperation {
public:
    explicit EraseTilesOperation(std::vector<Coordinate> coordinates) : _coordinates(std::move(coordinates)) {}

    std::string Description() const override { return "Erase " + std::to_string(_coordinates.size()) + " tiles"; }
    void Apply(EditedLevel& level) override;

private:
    std::vector<Coordinate> _coordinates;
};

// In place of whatever is there. Objects whose ids are in use get new ones; the groups are of grounds among them.
class PlaceTilesOperation final : public BuilderOperation {
public:
    explicit PlaceTilesOperation(const std::vector<Tile>& tiles, std::vector<LinkedGroundGroup> groups = {});

    const std::vector<Tile>& Tiles() const { return _tiles; }

    std::string Description() const override { return "Place " + std::to_string(_tiles.size()) + " tiles"; }
    void Apply(EditedLevel& level) override;

private:
    std::vector<Tile> _tiles;
    std::vector<LinkedGroundGroup> _groups;
};

// Empties cells and places tiles, which may hold the very objects that stood in these cells: they keep their links, and
// their ways stay within the grid.
class ReplaceTilesOperation final : public BuilderOperation {
public:
    ReplaceTilesOperation(std::vector<Coordinate> coordinates, const std::vector<Tile>& newTiles)
        : _eraseOldTiles(std::move(coordinates)), _placeNewTiles(newTiles) {}

    std::string Description() const override { return "ReplaceTilesOperation"; }
    void Apply(EditedLevel& level) override;

private:
    EraseTilesOperation _eraseOldTiles;
    PlaceTilesOperation _placeNewTiles;
};

// Made before holes are erased or moved, and applied after it: one that has lost its partner leads nowhere. Those that
// still waited for theirs go on waiting.
class EraseUnlinkedHolesOperation final : public BuilderOperation {
public:
    explicit EraseUnlinkedHolesOperation(const LevelDefinition& before);

    std::string Description() const override { return "Erase unlinked holes"; }
    void Apply(EditedLevel& level) override;
    bool HasErased() const { return _hasErased; }

private:
    std::set<std::string> _waitingIds;
    bool _hasErased = false;
};

// What may not stand on the cells to which it was moved.
class EraseMisplacedOperation final : public BuilderOperation {
public:
    explicit EraseMisplacedOperation(std::vector<Coordinate> coordinates) : _coordinates(std::move(coordinates)) {}

    std::string Description() const override { return "Erase misplaced"; }
    void Apply(EditedLevel& level) override;

private:
    std::vector<Coordinate> _coordinates;
};

} // namespace warren
