#include "core/UndoableOperation.h"

#include <ranges>

namespace warren {

std::string GroupedUndoableOperation::Description() const {
    return "GroupedUndoableOperation: " + std::to_string(operations.size());
}

void GroupedUndoableOperation::Do() {
    for (const auto& operation : operations)
        operation->Do();
}

void GroupedUndoableOperation::Undo() {
    for (const auto& operation : operations | std::views::reverse)
        operation->Undo();
}

} // namespace warren
