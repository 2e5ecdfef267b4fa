#pragma once

#include "level/LevelDefinition.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace warren {

class EntityPool;
class Random;

// What operations and rules know of the edited level. They read the definition, and the kinds' templates
// (`EntityPool::GetDefaultEntityComponent`). They never use entities, which are updated only after the edit.
struct EditedLevel {
    LevelDefinition& definition;
    const EntityPool& templates;
    Random& random; // creates the ids of new objects

    bool isKingdomLevel = false;

    // Only in lobbies: ids of gates that lead to a realm or a level pack, in order. A new gate gets the first unused
    // id.
    std::vector<std::string> gateIds = {};

    // Kinds that a level has exactly once: a new object replaces the old one. Empty for a lobby.
    std::vector<std::string> requiredEntityNames = {"rabbit", "portal_ground"};

    // Objects that have lost their ground since the entities were last updated.
    std::unordered_set<std::string> droppedIds = {};

    bool Requires(std::string_view entityName) const {
        return std::ranges::find(requiredEntityNames, entityName) != requiredEntityNames.end();
    }
};

} // namespace warren
