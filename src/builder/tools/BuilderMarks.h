#pragma once

#include "core/Coordinate.h"
#include "engine/Rect.h"
#include "engine/Vector.h"
#include "level/TileObject.h"

#include <set>
#include <string>
#include <vector>

namespace warren {

class LevelDefinition;

// What tools and editors show over the level, as plain data: the scene draws it, a test reads it.
class BuilderMarks {
public:
    struct Cell {
        Coordinate coordinate;
        bool isValid = true;
    };
    struct Path {
        Vector2 from;
        Vector2 to;
        int speed = 0; // shown at its end; 0 shows none
        bool isHighlighted = false;
    };
    // An object in hand, drawn where the pointer has it.
    struct Held {
        TileObjectPtr object;
        Vector2 center;
        Vector2 landing;              // the middle of the cell on which it would stand
        bool isOverInterface = false; // the level is hidden there
        bool isOverLevel = false;
        bool isValid = false; // it may stand there
    };
    // A rectangle of tiles.
    struct Selection {
        Rect area;
        bool isMoving = false;
        bool isFrame = false; // what is in it keeps its colours
    };
    // Something small to drag.
    struct Handle {
        Vector2 place;
        bool isPointedAt = false; // or in somebody's hand
    };

    // From a switch to what it drives, from a hole to its partner.
    struct Link {
        Vector2 from;
        Vector2 to;
    };

    std::vector<Cell> cells;
    std::vector<Coordinate> reachableCells; // among which the player may choose
    std::vector<Link> links;
    std::vector<Path> paths;
    std::vector<Held> held;
    std::vector<Selection> selections;
    std::vector<Handle> handles;

    // Empty: all objects have their colours. Otherwise the others are dimmed.
    std::set<std::string, std::less<>> highlightedIds;
    std::set<std::string, std::less<>> linkedIds;

    void AddLinksOf(const LevelDefinition& definition, const TileObject& object);
};

// Of all that moves to and fro.
std::vector<BuilderMarks::Path> FindPaths(const LevelDefinition& definition);

} // namespace warren
