#pragma once

#include "core/Coordinate.h"
#include "level/LevelContent.h"

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

namespace warren {

class LevelDefinition;

// What differs between two states of one level, cell by cell, with the groups and pairs. The theme doesn't count.
//
// It keeps copies of whole tiles: whatever an edit did to a tile, its way back is exact, the order of its objects too.
class LevelChange {
public:
    static LevelChange Between(const LevelDefinition& before, const LevelDefinition& after);

    bool IsEmpty() const { return _cells.empty() && !_links; }
    std::vector<Coordinate> Cells() const;

    // From the state after it to that before it, and again.
    void Undo(LevelDefinition& definition) const;
    void Redo(LevelDefinition& definition) const;

    // An object has got another id, which no undo takes back.
    void RenameObject(std::string_view from, std::string_view to);

private:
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

    std::vector<Cell> _cells;
    std::optional<Links> _links;
};

} // namespace warren
