#include "simulation/entities/EntityTemplates.h"

#include "engine/Resources.h"

namespace warren {

std::optional<Failure> ReadEntityTemplates(ObjectTemplates& templates) {
    const std::vector<std::string> names = Resources::List("entities", ".json");
    if (names.empty())
        return Failure{"There are no entity templates in the content"};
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
