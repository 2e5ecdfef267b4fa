#pragma once

#include "core/Coordinate.h"
#include "level/LevelContent.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace warren {

class LevelDefinition;

// What differs between two states of one level, cell by cell, with the groups and pairs. The theme doesn't count.
//
// It keeps copies of whole tiles: whatever an edit did to a tile, its way back is exact, the order of its objects too.
struct LevelChange {
    // Null where there is no tile.
    struct Cell {
        Coordinate coordinate;
        std::shared_ptr<const Tile> before;
        std::shared_ptr<const Tile> after;
    };
    struct Links {
        LinkContext before;
        LinkContext after;
    };

    std::vector<Cell> cells; // in their order
    std::optional<Links> links;

    bool IsEmpty() const { return cells.empty() && !links; }

    // From the state after it to that before it, and again. The tiles are sorted afterwards.
    void Undo(LevelDefinition& definition) const;
    void Redo(LevelDefinition& definition) const;
};

// How a level was at some moment. What is taken of one level shares the tiles that are the same, so that a copy costs
// next to nothing.
class LevelSnapshot {
public:
    LevelSnapshot() = default; // of an empty level
    explicit LevelSnapshot(const LevelDefinition& definition);

    // What is different in the level now.
    LevelChange ChangeTo(const LevelDefinition& definition) const;
    // Becomes the state after a change from this one.
    void Apply(const LevelChange& change);

private:
    std::map<Coordinate, std::shared_ptr<const Tile>> _tiles;
    LinkContext _links;
};

} // namespace warren
