#include "core/UndoManager.h"

namespace warren {

void UndoManager::DoOperation(std::unique_ptr<UndoableOperation> operation) {
    operation->Do();
    onDo.Raise(*operation);
    AddOperation(std::move(operation));
}

void UndoManager::AddOperation(std::unique_ptr<UndoableOperation> operation) {
    UndoableOperation& added = *operation;
    _operations.resize(_doneCount);
    _operations.push_back(std::move(operation));
    ++_doneCount;
    onAddOperation.Raise(added);
    onUpdate.Raise(*this, added);
}

void UndoManager::Undo() {
    if (!CanUndo())
        return;

    UndoableOperation& operation = *CurrentOperation();
    operation.Undo();
    --_doneCount;
    onUndo.Raise(operation);
    onUpdate.Raise(*this, operation);
}

void UndoManager::Redo() {
    if (!CanRedo())
        return;

    UndoableOperation& operation = *_operations[_doneCount];
    operation.Do();
    ++_doneCount;
    onDo.Raise(operation);
    onUpdate.Raise(*this, operation);
}

} // namespace warren
