/*
 * Turns a group's item ids into names by way of the local catalogue, and lists the group's fields
 * for its record.
 */
#include "level/BuilderGroup.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "level/LocalBuilderItemManager.h"

namespace warren {

std::vector<std::string> BuilderGroup::GetBuilderItemNames() const {
    std::vector<std::string> names;
    for (const std::string& itemId : builderItems) {
        const auto item = LocalBuilderItemManager::GetBuilderItemById(itemId);
        if (!item)
            LogError(*this, "Group " + name + " missing builder item with id " + itemId);
        // An unknown id still gets an entry, so names stay aligned with builderItems: if the
        // second of three ids is unknown, the result is first name, "", third name.
        names.push_back(item ? item->name : "");
    }
    return names;
}

template<> Record<BuilderGroup> Describe() {
    return {
        {"id", &BuilderGroup::id},
        {"name", &BuilderGroup::name, Field::Updatable},
        {"isSpecial", &BuilderGroup::isSpecial, Field::Updatable},
        {"builderItems", &BuilderGroup::builderItems, Field::Updatable},
        {"publishedAt", &BuilderGroup::publishedAt},
    };
}

} // namespace warren
