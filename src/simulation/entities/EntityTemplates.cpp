/*
 * Loads the JSON files of two content folders into one ObjectTemplates, in order, and stops at the
 * first file that fails.
 */
#include "simulation/entities/EntityTemplates.h"

#include "engine/Resources.h"

#include <algorithm>
#include <iterator>

namespace warren {

std::optional<Failure> ReadEntityTemplates(ObjectTemplates& templates) {
    std::vector<std::string> names = Resources::List("entities", ".json");
    if (names.empty())
        return Failure{"There are no entity templates in the content"};
    // Appended after the check, so override files alone still lead to the failure above.
    std::ranges::copy(Resources::List("entityOverrides", ".json"), std::back_inserter(names));
    for (const std::string& name : names) {
        std::string json;
        if (const auto error = Resources::Read(name, json))
            return Failure{name + ": " + error.message()};
        if (const auto failure = templates.Read(json))
            return Failure{name + ": " + failure->message};
    }
    return {};
}

} // namespace warren
