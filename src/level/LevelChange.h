#pragma once

#include "core/Coordinate.h"
#include "level/LevelContent.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace warren {

class LevelDefinition;

// The difference between two states of a level: its changed cells, ground groups and hole pairs.
// The theme isn't included.
//
// Copies whole tiles, so that undo restores them exactly, including the order of their objects.
struct LevelChange {
    // `before` or `after` is null if the cell had no tile.
    struct Cell {
        Coordinate coordinate;
        std::shared_ptr<const Tile> before;
        std::shared_ptr<const Tile> after;
    };
    struct Links {
        LinkContext before;
        LinkContext after;
    };

    std::vector<Cell> cells; // sorted by coordinate
    std::optional<Links> links;

    bool IsEmpty() const { return cells.empty() && !links; }

    // Undo expects the state after the change, Redo the state before it. Both sort the tiles.
    void Undo(LevelDefinition& definition) const;
    void Redo(LevelDefinition& definition) const;
};

// The state of a level at some moment. Copies share the tiles that haven't changed, so they are cheap.
class LevelSnapshot {
public:
    LevelSnapshot() = default; // an empty level
    explicit LevelSnapshot(const LevelDefinition& definition);

    // Returns what has changed in the level since this snapshot.
    LevelChange ChangeTo(const LevelDefinition& definition) const;
    // Applies a change that starts from this state.
    void Apply(const LevelChange& change);

private:
    std::map<Coordinate, std::shared_ptr<const Tile>> _tiles;
    LinkContext _links;
};

} // namespace warren
