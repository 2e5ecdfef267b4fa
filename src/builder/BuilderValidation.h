#pragma once

#include "builder/operations/BuilderOperation.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

struct EditedLevel;

// Why a level can't be saved or played, and on account of which object.
struct BuilderValidationError {
    std::string term;
    std::string objectName; // the catalogue's, for the term's parameter
    std::string objectId;   // empty when nothing in the level is to blame
};

// The first one; none for a level that is whole.
std::optional<BuilderValidationError> FindValidationError(const EditedLevel& level);

// Takes away what no level can keep: things that have lost their ground, those that the game doesn't know, and links
// that cancel each other.
std::unique_ptr<BuilderOperation> Mend(const EditedLevel& level);

} // namespace warren
