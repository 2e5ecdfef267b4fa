#include "simulation/entities/EntityTemplates.h"

#include "engine/Resources.h"

#include <algorithm>
#include <filesystem>

namespace warren {

namespace {

// In the order of their names, since a later file replaces the templates of an earlier one.
std::vector<std::string> FileNames() {
    std::vector<std::string> names;
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(Resources::Folder() / "entities", error))
        names.push_back("entities/" + file.path().filename().string());
    std::sort(names.begin(), names.end());
    return names;
}

} // namespace

std::optional<Failure> ReadEntityTemplates(ObjectTemplates& templates) {
    const std::vector<std::string> names = FileNames();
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
