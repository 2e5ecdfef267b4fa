#pragma once

#include "core/UndoableOperation.h"
#include "engine/Event.h"

#include <memory>
#include <vector>

namespace warren {

// A history of operations and a position in it: what lies before is done, what lies after can be redone, until
// something new is recorded. An operation that throws leaves the history as it was.
class UndoManager {
public:
    Event<UndoableOperation&> onAddOperation; // recorded, not redone
    Event<UndoableOperation&> onUndo;
    Event<UndoableOperation&> onDo;                   // for the first time or again
    Event<UndoManager&, UndoableOperation&> onUpdate; // after each of the others

    // Performs and records it.
    void DoOperation(std::unique_ptr<UndoableOperation> operation);
    // Records what the caller has already done.
    void AddOperation(std::unique_ptr<UndoableOperation> operation);

    bool CanUndo() const { return _doneCount > 0; }
    bool CanRedo() const { return _doneCount < _operations.size(); }

    // They do nothing when there is nothing to do.
    void Undo();
    void Redo();

    // The last one done and not undone, or null.
    UndoableOperation* CurrentOperation() const { return CanUndo() ? _operations[_doneCount - 1].get() : nullptr; }

private:
    std::vector<std::unique_ptr<UndoableOperation>> _operations; // oldest first
    size_t _doneCount = 0;
};

} // namespace warren
