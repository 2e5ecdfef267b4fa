#pragma once

#include "builder/editors/ObjectEditor.h"
#include "builder/tools/BuilderTool.h"
#include "engine/Rect.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace warren {

class BuilderMarks;

// Spreads an object over a rectangle of cells by four handles. Copies come and go as they are dragged; all together are
// one step, once it has ended. Ground that moves becomes one block.
class TileStretcher final : public ObjectEditor {
public:
    TileStretcher(BuilderManager& manager, const std::string& objectId);

    // Not for what a level has only once or a few times, or what leads somewhere.
    static bool CanStretch(const BuilderManager& manager, const TileObject& object);

    bool IsOpen() const { return Object() != nullptr; }

    bool HasHandleAt(const BuilderPointer& pointer) const { return FindHandle(pointer).has_value(); }
    void Hover(const BuilderPointer& pointer) { _pointedAt = FindHandle(pointer); }
    void Grab(const BuilderPointer& pointer);
    bool IsGrabbed() const { return _grabbed.has_value(); }
    void Drag(const BuilderPointer& pointer);
    void LetGo() { _grabbed.reset(); }
    void CancelDrag();

    int RowsBelow() const { return -_extent.min.y; } // the object

    // The copies stay.
    void Commit();

    void Draw(BuilderMarks& marks) const;

private:
    struct Handle {
        Coordinate corner; // -1 or 1 in each direction
        Vector2 way;       // from the pointer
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

    int32_t _seed;        // of the ids of copies
    Extent _extent;       // of covered cells, from that of the object
    Extent _extentBefore; // this drag
    std::optional<Handle> _pointedAt;
    std::optional<Handle> _grabbed;
    std::optional<BuilderManager::Gesture> _gesture;
};

} // namespace warren
