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

// Selects a rectangle of whole tiles, and moves them or a copy of them with everything on them.
//
// The level is rewritten at every step of a drag, always from how it was before the first one: what the tiles pass over
// comes back. All drags of one selection together are one step of the history.
class TilesMover {
public:
    explicit TilesMover(BuilderManager& manager) : _manager(manager) {}

    Event<> onHoleLost; // whose partner stayed behind, or was covered

    // -- The rectangle

    // From here to wherever the pointer goes.
    void BeginSelect(const BuilderPointer& pointer);
    // Each finger has a corner.
    void BeginSelect(const BuilderPointer& first, const BuilderPointer& second);
    void SelectTo(const BuilderPointer& pointer);
    void EndSelect(const BuilderPointer& pointer);

    bool IsEditing() const { return _corners.has_value(); }
    bool IsSelecting() const;
    bool Contains(Coordinate cell) const; // where it is seen now

    // -- Its tiles

    // A copy is moved instead while the tiles stay.
    void BeginMove(Coordinate cell, bool isCopy);
    void MoveTo(Coordinate cell);
    void EndMove() { _isMoving = false; }
    bool IsMoving() const { return _isMoving; }

    // The tiles stay where they are, and nothing is selected any more.
    void EndEditing();
    // After a drag that isn't over they go back to where it began.
    void Cancel();

    void Draw(BuilderMarks& marks) const;

private:
    struct Corner {
        Coordinate cell;
        std::optional<int> pointerId; // of whoever still moves it
    };

    Rect Area() const; // in which it is seen now
    void TakeTiles(bool isCopy);
    std::unique_ptr<BuilderOperation> Moving() const;
    void Record();

    BuilderManager& _manager;
    std::optional<std::array<Corner, 2>> _corners; // from where the tiles were taken
    Coordinate _way;                               // that they have gone since
    Coordinate _wayBefore;                         // before this drag
    Coordinate _grabbedAt;                         // the pointer, less that way

    std::optional<BuilderManager::Gesture> _gesture;          // since the first drag
    std::optional<EraseUnlinkedHolesOperation> _erasingHoles; // at its end
    std::vector<Coordinate> _emptiedCells;                    // none for a copy
    TileCopies _tiles;
    bool _isMoving = false;
};

} // namespace warren
