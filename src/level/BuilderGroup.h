#pragma once

#include "engine/RecordFwd.h"

#include <string>
#include <vector>

namespace warren {

// A group of objects in the builder: either a family, whose members can replace each other, or a special group, such as
// "containables", which lists all objects that others can contain.
struct BuilderGroup {
    std::string id;
    std::string name;
    bool isSpecial = false;
    std::vector<std::string> builderItems; // ids, in the order in which they are shown
    std::string publishedAt;               // ISO 8601

    bool IsPublished() const { return !publishedAt.empty(); }

    // The name of each item; empty for an id that the catalogue doesn't know.
    std::vector<std::string> GetBuilderItemNames() const;
};

template<> Record<BuilderGroup> Describe();

} // namespace warren
