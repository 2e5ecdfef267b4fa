/*
 * Turns an entity name into a translation key or a text by trying keys from specific to general:
 * "Objects/" with the English display name, then "Names/" with it, then "Names/" with the family's
 * name. The tests ask for an English text, whatever the player's language is.
 */
#include "workshop/builder/ObjectNames.h"

#include "level/LocalBuilderItemManager.h"

namespace warren {

namespace {

std::string EnglishName(std::string_view entityName) {
    const auto item = LocalBuilderItemManager::GetBuilderItem(entityName);
    return item ? item->displayName : std::string(entityName);
}

} // namespace

std::string TermOfObject(const Terms& terms, std::string_view entityName) {
    const std::string term = "Names/" + EnglishName(entityName);
    // Without a family the object's own key is returned, even if it has no text.
    const auto family = LocalBuilderItemManager::GetFamilyBuilderGroup(entityName);
    return family && !terms.Has(term, "en") ? "Names/" + family->name : term;
}

std::string NameOfObject(const Terms& terms, std::string_view entityName) {
    const std::string alone = "Objects/" + EnglishName(entityName);
    return terms.Get(terms.Has(alone, "en") ? alone : TermOfObject(terms, entityName));
}

} // namespace warren
