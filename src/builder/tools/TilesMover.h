#pragma once

#include "builder/BuilderManager.h"
#include "builder/operations/TileOperations.h"
#include "builder/tools/BuilderTool.h"
#include "builder/tools/TileCopies.h"
#include "core/Coordinate.h"
#include "engine/Event.h"
#include "engine/Rect.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

namespace warren {

// Selects a rectangle of tiles, and moves or copies them with everything on them.
//
// Each step of a drag starts from the level as it was before the first drag, so covered tiles come back. All drags of
// one selection form one undo step.
class TilesMover {
public:
    explicit TilesMover(BuilderManager& manager) : _manager(manager) {}

    Event<> onHoleLost; // raised after holes were erased because a move or copy left them without a partner

    // -- Selecting

    // Starts a selection at the pointer; SelectTo() sets the other corner.
    void BeginSelect(const BuilderPointer& pointer);
    // Starts a selection with a corner at each finger.
    void BeginSelect(const BuilderPointer& first, const BuilderPointer& second);
    void SelectTo(const BuilderPointer& pointer);
    void EndSelect(const BuilderPointer& pointer);

    bool IsEditing() const { return _corners.has_value(); }
    bool IsSelecting() const;
    bool Contains(Coordinate cell) const; // whether the selection, as moved so far, covers the cell

    // -- Moving

    // Starts a drag. With `isCopy`, copies are moved and the tiles stay.
    void BeginMove(Coordinate cell, bool isCopy);
    void MoveTo(Coordinate cell);
    void EndMove() { _isMoving = false; }
    bool IsMoving() const { return _isMoving; }

    // Ends the selection. The tiles stay where they are.
    void EndEditing();
    // Ends the selection. If a drag is in progress, the tiles go back to where the drag began.
    void Cancel();

    void Draw(BuilderMarks& marks) const;

private:
    struct Corner {
        Coordinate cell;
        std::optional<int> pointerId; // the finger that moves this corner; empty after its release
    };

    Rect Area() const; // the selection, as moved so far
    void TakeTiles(bool isCopy);
    std::unique_ptr<BuilderOperation> Moving() const;
    void Record();

    BuilderManager& _manager;
    std::optional<std::array<Corner, 2>> _corners; // opposite corners of the selection, before any move
    Coordinate _way;                               // how far the selection has been moved
    Coordinate _wayBefore;                         // `_way` before the current drag
    Coordinate _grabbedAt;                         // where the grabbed tile was before the first drag

    std::optional<BuilderManager::Gesture> _gesture;          // open since the first drag
    std::optional<EraseUnlinkedHolesOperation> _erasingHoles; // applied when the move is recorded
    std::vector<Coordinate> _emptiedCells;                    // cells that the moved tiles left; empty when copying
    TileCopies _tiles;
    bool _isMoving = false;
};

} // namespace warren
