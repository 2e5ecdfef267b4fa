/*
 * Finds the texts about a kind of thing: its name, with a fallback to the family's name, and the
 * key of a line that explains it. Names are looked up through the English display name, while the
 * explaining line is found by the entity name itself.
 */
#include "workshop/builder/ThingNames.h"

#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/items/ItemComponent.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

namespace {

// A kind without a builder item keeps its entity name, so the keys built from it are never empty
// after the prefix unless the name is.
std::string EnglishName(std::string_view entityName) {
    const auto item = LocalBuilderItemManager::GetBuilderItem(entityName);
    return item ? item->displayName : std::string(entityName);
}

// Entity names with the keys of their lines. Kinds that behave alike share a key, such as both
// plates.
constexpr std::array<std::pair<std::string_view, std::string_view>, 12> Lines = {{
    {"ground_breakable", "Ground/BREAKS"},
    {"crate_metal", "Crate/METAL_LASTS"},
    {"piston", "Piston/SQUEEZES_TNT"},
    {"plate_wood", "Plate/WORKS_WHILE_PRESSED"},
    {"plate_metal", "Plate/WORKS_WHILE_PRESSED"},
    {"saw_wood", "Saw/CUTS"},
    {"saw_metal", "Saw/CUTS"},
    {"bomb", "Bomb/BUMP_LIGHTS"},
    {"goat", "Guard/CHASES"},
    {"snowman", "Snowman/CHARGES"},
    {"skeleton", "Skeleton/PUSHES"},
    {"spiderweb", "Web/HOP_AGAIN"},
}};

} // namespace

std::string TermOfThing(const Terms& terms, std::string_view entityName) {
    const std::string term = "Names/" + EnglishName(entityName);
    const auto family = LocalBuilderItemManager::GetFamilyBuilderGroup(entityName);
    // If the display name were "Metal Saw" and the family "Saw", the key would be "Names/Metal
    // Saw" when that has an English text, and otherwise "Names/Saw".
    return family && !terms.Has(term, "en") ? "Names/" + family->name : term;
}

std::string NameOfThing(const Terms& terms, std::string_view entityName) {
    const std::string alone = "Objects/" + EnglishName(entityName);
    return terms.Get(terms.Has(alone, "en") ? alone : TermOfThing(terms, entityName));
}

std::string_view LineOfThing(const EntityPool& templates, std::string_view entityName) {
    // An item's pickup message takes precedence, even if it is empty. The table is searched just
    // for kinds without an item component.
    if (const auto* item = templates.GetDefaultEntityComponent<ItemComponent>(entityName))
        return item->pickupMessageKey;
    const auto* line = std::ranges::find(Lines, entityName, &std::pair<std::string_view, std::string_view>::first);
    return line == Lines.end() ? std::string_view() : line->second;
}

} // namespace warren
