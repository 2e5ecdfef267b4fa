#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/TileObject.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

struct EditedLevel;

// Why a level can't be saved or played, and on account of which object.
struct BuilderValidationError {
    std::string term;
    std::string entityName; // what is named to the player
    std::string objectId;   // empty when nothing in the level is to blame
};

// The first one; none for a level that is whole.
std::optional<BuilderValidationError> FindValidationError(const EditedLevel& level);

// The first thing that floated on what the level's theme before had between the islands, and can't on what it has now.
std::optional<BuilderValidationError> FindSunkObject(const EditedLevel& level);

// Takes away what no level can keep: things that have lost their ground, those that the game doesn't know, and links
// that cancel each other.
std::unique_ptr<BuilderOperation> Mend(const EditedLevel& level);

} // namespace warren
