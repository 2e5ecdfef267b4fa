#pragma once

#include "core/UndoableOperation.h"
#include "level/LevelChange.h"
#include "level/LevelDefinition.h"

#include <algorithm>
#include <memory>
#include <span>
#include <string>

namespace warren {

// One undo step: what an edit has changed.
class BuilderStep final : public UndoableOperation {
public:
    LevelChange change;

    BuilderStep(std::shared_ptr<LevelDefinition> definition, LevelChange done, std::string description)
        : change(std::move(done)), _definition(std::move(definition)), _description(std::move(description)) {}

    std::string Description() const override { return _description; }
    void Do() override { change.Redo(*_definition); }
    void Undo() override { change.Undo(*_definition); }
    // Undoes the step only if all its changes are in the given cells.
    void Undo(std::span<const Coordinate> affectedCoordinates) {
        if (std::ranges::all_of(change.cells, [affectedCoordinates](const LevelChange::Cell& cell) {
                return std::ranges::find(affectedCoordinates, cell.coordinate) != affectedCoordinates.end();
            }))
            Undo();
    }

private:
    std::shared_ptr<LevelDefinition> _definition;
    std::string _description;
};

} // namespace warren
