#pragma once

#include "builder/editors/ObjectEditor.h"
#include "builder/tools/BuilderTool.h"
#include "engine/Rect.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace warren {

class BuilderMarks;

// Copies an object over a rectangle of cells that the player stretches by four handles. The copies follow the handles,
// and form one undo step at the end. Grounds that move are linked as one block.
class TileStretcher final : public ObjectEditor {
public:
    TileStretcher(BuilderManager& manager, const std::string& objectId);

    // False for kinds that a level can have only a few times, and for gates, portals and holes.
    static bool CanStretch(const BuilderManager& manager, const TileObject& object);

    bool IsOpen() const { return Object() != nullptr; }

    bool HasHandleAt(const BuilderPointer& pointer) const { return FindHandle(pointer).has_value(); }
    void Hover(const BuilderPointer& pointer) { _pointedAt = FindHandle(pointer); }
    void Grab(const BuilderPointer& pointer);
    bool IsGrabbed() const { return _grabbed.has_value(); }
    void Drag(const BuilderPointer& pointer);
    void LetGo() { _grabbed.reset(); }
    void CancelDrag();

    int RowsBelow() const { return -_extent.min.y; } // how far the area reaches below the object

    // Records the copies as an undo step.
    void Commit();

    void Draw(BuilderMarks& marks) const;

private:
    struct Handle {
        Coordinate corner; // x and y are -1 or 1: (-1, 1) is the upper left corner
        Vector2 way;       // distance from the pointer to the handle
        Vector2 place;
    };
    struct Extent {
        Coordinate min;
        Coordinate max;
        friend bool operator==(const Extent&, const Extent&) = default;
    };

    Rect Area() const;
    std::vector<Handle> Handles() const;
    std::optional<Handle> FindHandle(const BuilderPointer& pointer) const;
    std::vector<Coordinate> CoveredCells() const;
    void Stretch();

    int32_t _seed;        // determines the ids of the copies
    Extent _extent;       // covered cells, relative to the object's own cell
    Extent _extentBefore; // `_extent` before the current drag
    std::optional<Handle> _pointedAt;
    std::optional<Handle> _grabbed;
    std::optional<BuilderManager::Gesture> _gesture;
};

} // namespace warren
