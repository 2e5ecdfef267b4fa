#pragma once

#include "backend/records/Kingdom.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Describes which parts of the kingdom players have, and what the other parts are waiting for. Players only get levels
// whose current version has been beaten, and only realms and packs that contain such a level.
namespace warren {

inline bool IsAmong(const std::vector<std::string>& ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

inline bool CanBePlayed(const Level& level) {
    return level.IsPublished();
}
template<class Container> bool CanBePlayed(const Container& container) {
    return container.IsPublished() &&
           (container.id == CommunityRealmId || // needs no levels of its own, because it offers those of players
            std::ranges::any_of(container.ContainedItems(), [](const auto& item) { return CanBePlayed(item); }));
}

inline bool IsFinished(const Level& level) {
    return level.IsValidated();
}
template<class Container> bool IsFinished(const Container&) {
    return true;
}

// Whether the item, or something in it, has changed since players got it.
inline bool HasChanged(const Level& level, const PlayersKingdom& players) {
    return !IsFinished(level) || IsAmong(players.changed, level.id);
}
template<class Container> bool HasChanged(const Container& container, const PlayersKingdom& players) {
    return IsAmong(players.changed, container.id) || HasChangedParts(container, players);
}
template<class Container> bool HasChangedParts(const Container& container, const PlayersKingdom& players) {
    return std::ranges::any_of(container.ContainedItems(), [&players](const auto& item) {
        return IsAmong(players.played, item.id) && HasChanged(item, players);
    });
}

// The state that is shown beside the item's name.
template<class Item> std::string StateOf(const Item& item, const PlayersKingdom& players) {
    if (IsAmong(players.played, item.id))
        return HasChanged(item, players) ? "published, changed since" : "published";
    if (!IsFinished(item))
        return "draft, not beaten yet";
    if (!item.IsPublished())
        return "draft";
    return CanBePlayed(item) ? "ready, not with players yet" : "nothing to play in it yet";
}

// The name of the first realm or pack in the container to which no gate leads, so that players only find it in their
// menu. Empty if there is none.
template<class Container> std::string PartWithoutGate(const Container& container, const PlayersKingdom& players) {
    if constexpr (!std::is_same_v<Container, LevelPack>) {
        for (const auto& part : container.ContainedItems()) {
            if (IsAmong(players.played, part.id) && !IsAmong(players.gated, part.id))
                return part.name;
        }
    }
    return {};
}

template<class Container> std::string WhatPartsWaitFor(const Container& container);

// What must be done before players get all of the item. Empty if nothing must be done.
inline std::string WaitsFor(const Level& level) {
    if (level.IsPublished())
        return {};
    return level.name + (IsFinished(level) ? " is new. Publish its pack again." : " isn't beaten yet.");
}
template<class Container> std::string WaitsFor(const Container& container) {
    if (!container.IsPublished())
        return container.name + " is a draft. Publish that first, then this again.";
    if (container.ContainedItems().empty() && !CanBePlayed(container))
        return container.name + " has nothing to play in it yet.";
    return WhatPartsWaitFor(container);
}
// What must be done for the first unfinished realm, pack or level in the container. Empty if all are finished.
template<class Container> std::string WhatPartsWaitFor(const Container& container) {
    for (const auto& part : container.ContainedItems()) {
        if (std::string what = WaitsFor(part); !what.empty())
            return what;
    }
    return {};
}

// Says which changes players don't have yet. Empty if they have the current version.
template<class Container> std::string WhatPlayersLack(const Container& container, const PlayersKingdom& players) {
    constexpr bool IsRealm = std::is_same_v<Container, Realm>;
    constexpr bool IsKingdom = std::is_same_v<Container, Kingdom>;
    if (!container.IsPublished())
        return "Players don't have it yet.";
    const std::string waiting = WhatPartsWaitFor(container);
    if (!CanBePlayed(container))
        return waiting.empty() ? "Players see it once it has a level that was beaten and published."
                               : "Players don't have it yet: " + waiting;
    if (!IsKingdom && !IsAmong(players.played, container.id))
        return IsRealm ? "Players get it once the kingdom is published, too."
                       : "Players get it once its realm and the kingdom are published, too.";
    if (IsAmong(players.changed, container.id))
        return "Players have it as it was published last. What was changed since waits for you to publish it again.";
    if (!IsKingdom && !IsAmong(players.gated, container.id))
        return IsRealm ? "Players have it in their menu. No gate of the kingdom's lobby leads there yet."
                       : "Players have it in their menu. No gate of the realm's lobby leads there yet.";
    if (const std::string part = PartWithoutGate(container, players); !part.empty())
        return "Players have it, but no gate of its lobby leads to " + part +
               " yet. Place one there and publish again.";
    if (HasChangedParts(container, players))
        return "Players have it, but not what has changed since in the parts that say so. Publish those again.";
    return waiting.empty() ? "" : "Players have it, but not all: " + waiting;
}

template<class Container> std::string WhatPlayersHave(const Container& container, const PlayersKingdom& players) {
    const std::string lack = WhatPlayersLack(container, players);
    return lack.empty() ? "Players have it as it is here." : lack;
}

// Text such as " with its 3 levels". Empty for a level.
inline std::string WithItsItems(const Level&) {
    return {};
}
template<class Container> std::string WithItsItems(const Container& container) {
    const size_t count = container.ContainedItems().size();
    const std::string name = std::is_same_v<Container, Realm> ? "pack" : "level";
    return count == 0 ? "" : " with its " + (count == 1 ? name : std::to_string(count) + " " + name + "s");
}

// The message after publishing.
template<class Container> std::string WhatWasPublished(const Container& container, const PlayersKingdom& players) {
    if constexpr (std::is_same_v<Container, LevelPack>) {
        const auto left =
            std::ranges::count_if(container.levels, [](const Level& level) { return !level.IsValidated(); });
        if (left > 0 && CanBePlayed(container))
            return "Published, but for " + std::to_string(left) + " not beaten yet";
    }
    return "Published. " + WhatPlayersHave(container, players);
}

} // namespace warren
