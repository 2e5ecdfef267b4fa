#pragma once

#include "engine/RecordFwd.h"

#include <string>
#include <vector>

namespace warren {

// A palette of the builder: a family of items that replace each other, or a special group that lists what may be
// placed somewhere.
struct BuilderGroup {
    std::string id;
    std::string name;
    bool isSpecial = false;
    std::vector<std::string> builderItems; // ids, in the order in which they are shown
    std::string publishedAt;               // ISO 8601

    bool IsPublished() const { return !publishedAt.empty(); }

    // The name of each item; empty for an id that the catalogue does not know.
    std::vector<std::string> GetBuilderItemNames() const;
};

template<> Record<BuilderGroup> Describe();

} // namespace warren
