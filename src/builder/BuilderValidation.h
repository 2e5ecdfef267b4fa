#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/TileObject.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

struct EditedLevel;

// Why a level can't be saved or played, and which object causes it.
struct BuilderValidationError {
    std::string term;
    std::string entityName; // the kind that the message names
    std::string objectId;   // empty if no object in the level is the cause
};

// Returns the first error, or nothing if the level is valid.
std::optional<BuilderValidationError> FindValidationError(const EditedLevel& level);

// Returns the first object that has no ground and can't float in the current theme, e.g. after a change from water to
// lava.
std::optional<BuilderValidationError> FindObjectThatCannotFloat(const EditedLevel& level);

// Returns an operation that removes objects without ground, objects of unknown kinds, and duplicate links.
std::unique_ptr<BuilderOperation> RemoveInvalidObjects(const EditedLevel& level);

} // namespace warren
