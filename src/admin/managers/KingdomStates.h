#pragma once

#include "backend/records/Kingdom.h"

#include <algorithm>
#include <string>
#include <type_traits>

// How far the parts of the kingdom have come on their way to players. A level that nobody has beaten as it is now
// doesn't reach them, and nothing does that has no level.
namespace warren {

inline bool CanBePlayed(const Level& level) {
    return level.IsPublished();
}
template<class Container> bool CanBePlayed(const Container& container) {
    return container.IsPublished() &&
           (container.id == CommunityRealmId || // there players find each other's
            std::ranges::any_of(container.ContainedItems(), [](const auto& item) { return CanBePlayed(item); }));
}

// Beside its name in a list.
inline std::string StateOf(const Level& level) {
    if (!level.IsValidated())
        return level.IsPublished() ? "published, changed since" : "draft, not beaten yet";
    return level.IsPublished() ? "published" : "draft";
}
template<class Container> std::string StateOf(const Container& container) {
    return container.IsPublished() ? "published" : "draft";
}

template<class Container> std::string WhatPlayersHave(const Container& container) {
    if (CanBePlayed(container))
        return "Players have it as it was published last.";
    return container.IsPublished() ? "Players see it once it has a level that was beaten and published."
                                   : "Players don't have it yet.";
}

// Right after it was.
template<class Container> std::string WhatWasPublished(const Container& container) {
    if (!CanBePlayed(container))
        return "Published, but there is no level in it to play yet";
    if constexpr (std::is_same_v<Container, LevelPack>) {
        const auto left =
            std::ranges::count_if(container.levels, [](const Level& level) { return !level.IsValidated(); });
        if (left > 0)
            return "Published, but for " + std::to_string(left) + " not beaten yet";
    }
    return "Published";
}

} // namespace warren
