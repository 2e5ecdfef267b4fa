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

// What tools and editors show over the level, as plain data: the scene draws it, and tests read it.
class BuilderMarks {
public:
    struct Cell {
        Coordinate coordinate;
        bool isValid = true;
    };
    struct Path {
        Vector2 from;
        Vector2 to;
        int speed = 0; // speed shown at the end of the path; 0 for none
        bool isHighlighted = false;
    };
    // An object that the player holds, drawn at the pointer.
    struct Held {
        TileObjectPtr object;
        Vector2 center;
        Vector2 landing;              // center of the cell on which the object would be placed
        bool isOverInterface = false; // the pointer is over the interface, not the level
        bool isOverLevel = false;
        bool isValid = false; // the object can be placed there
    };
    // A selected rectangle of tiles.
    struct Selection {
        Rect area;
        bool isMoving = false;
        bool isFrame = false; // draws only an outline
    };
    // A small mark that the player can drag.
    struct Handle {
        Vector2 place;
        bool isPointedAt = false; // the pointer is on the handle, or drags it
    };

    // A line from a switch to an object that it toggles, or from a hole to its partner.
    struct Link {
        Vector2 from;
        Vector2 to;
    };

    std::vector<Cell> cells;
    std::vector<Coordinate> reachableCells; // cells that the player can choose
    std::vector<Link> links;
    std::vector<Path> paths;
    std::vector<Held> held;
    std::vector<Selection> selections;
    std::vector<Handle> handles;

    // Ids of highlighted objects. All other objects are dimmed, unless this is empty.
    std::set<std::string, std::less<>> highlightedIds;
    std::set<std::string, std::less<>> linkedIds;

    void AddLinksOf(const LevelDefinition& definition, const TileObject& object);
};

// Returns the paths of all objects that move back and forth.
std::vector<BuilderMarks::Path> FindPaths(const LevelDefinition& definition);

} // namespace warren
