#pragma once

#include "core/UndoableOperation.h"
#include "engine/Event.h"

#include <memory>
#include <vector>

namespace warren {

// A history of operations. Those before the current position are done; those after it can be redone until a new one is
// recorded. If an operation throws, the history is unchanged.
class UndoManager {
public:
    Event<UndoableOperation&> onAddOperation; // for new operations only, not when one is redone
    Event<UndoableOperation&> onUndo;
    Event<UndoableOperation&> onDo;                   // when an operation is done by DoOperation() or Redo()
    Event<UndoManager&, UndoableOperation&> onUpdate; // after every change of the history

    // Carries out the operation and records it.
    void DoOperation(std::unique_ptr<UndoableOperation> operation);
    // Records an operation that the caller has already carried out.
    void AddOperation(std::unique_ptr<UndoableOperation> operation);

    bool CanUndo() const { return _doneCount > 0; }
    bool CanRedo() const { return _doneCount < _operations.size(); }

    // Undo() and Redo() do nothing if there is no operation left.
    void Undo();
    void Redo();

    // The operation that Undo() would undo; null if there is none.
    UndoableOperation* CurrentOperation() const { return CanUndo() ? _operations[_doneCount - 1].get() : nullptr; }

private:
    std::vector<std::unique_ptr<UndoableOperation>> _operations; // from oldest to newest
    size_t _doneCount = 0;
};

} // namespace warren
