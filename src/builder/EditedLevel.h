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

// What edits and rules see of the level that is being built. What stands in it follows from the definition; a template
// (`EntityPool::GetDefaultEntityComponent`) says what a kind is. No entity is asked: they follow only later.
struct EditedLevel {
    LevelDefinition& definition;
    const EntityPool& templates;
    Random& random; // of new ids

    bool isKingdomLevel = false;

    // Of a lobby: the ids that lead to somewhere, in their order. A new gate gets the first that no other has.
    std::vector<std::string> gateIds = {};

    // Kinds of which a level has exactly one: a new one takes the place of the old one. A lobby requires none.
    std::vector<std::string> requiredEntityNames = {"rabbit", "portal_ground"};

    // Objects whose ground has gone since the level was last shown.
    std::unordered_set<std::string> droppedIds = {};

    bool Requires(std::string_view entityName) const {
        return std::ranges::find(requiredEntityNames, entityName) != requiredEntityNames.end();
    }
};

} // namespace warren
