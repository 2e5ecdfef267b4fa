#pragma once

#include "builder/operations/BuilderOperation.h"
#include "core/Coordinate.h"
#include "level/LevelContent.h"
#include "level/Tile.h"

#include <set>
#include <string>
#include <vector>

// Operations on whole tiles and all objects on them.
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

// Replaces everything on the cells of the given tiles. Objects whose ids are in use get new ids. `groups` lists the
// placed grounds that move together.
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

// Erases the given cells, then places the new tiles. Objects that are erased and placed again keep their links. Paths
// that would leave the grid are shortened.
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

// Erases holes that lost their partner in an edit, but not those that had none before. So the operation must be created
// before the edit, and applied afterwards.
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

// Erases objects that can't stand on the cells to which they were moved.
class EraseMisplacedOperation final : public BuilderOperation {
public:
    explicit EraseMisplacedOperation(std::vector<Coordinate> coordinates) : _coordinates(std::move(coordinates)) {}

    std::string Description() const override { return "Erase misplaced"; }
    void Apply(EditedLevel& level) override;

private:
    std::vector<Coordinate> _coordinates;
};

} // namespace warren
