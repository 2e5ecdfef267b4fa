/*
 * Applies grouped edits in list order to the same level, so each operation sees the changes of
 * those before it.
 */
#include "builder/operations/BuilderOperation.h"

#include <string>

namespace warren {

std::string GroupedBuilderOperation::Description() const {
    return "GroupedBuilderOperation: " + std::to_string(_operations.size());
}

void GroupedBuilderOperation::Apply(EditedLevel& level) {
    for (const auto& operation : _operations)
        operation->Apply(level);
}

} // namespace warren
