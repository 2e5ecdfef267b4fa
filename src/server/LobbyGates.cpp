#include "server/LobbyGates.h"

#include "engine/RecordJson.h"
#include "engine/TextMap.h"
#include "level/LevelContent.h"

#include <algorithm>

namespace warren::LobbyGates {

namespace {

bool Contains(const std::vector<std::string>& ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

std::string TargetOf(const TileObject& gate, std::string_view kind) {
    return gate.id.substr(kind.size());
}

// The lobby's gates of this kind, sorted from west to east.
std::vector<TileObjectPtr> GatesOf(const LevelContent& lobby, std::string_view kind) {
    struct Gate {
        Coordinate cell;
        TileObjectPtr object;
    };
    std::vector<Gate> found;
    for (const auto& tile : lobby.tiles) {
        for (const TileObjectPtr& object : tile->objects) {
            if (object->id.starts_with(kind))
                found.push_back({tile->coordinate, object});
        }
    }
    std::ranges::stable_sort(found, {}, [](const Gate& gate) { return gate.cell.x; });
    std::vector<TileObjectPtr> gates;
    for (const Gate& gate : found)
        gates.push_back(gate.object);
    return gates;
}

// Changes the ids of gates, and the links to them. Changes all in one step, because a gate may get the previous id of
// another gate.
void Rename(const LevelContent& lobby, const TextMap<std::string>& newIds) {
    const auto rename = [&newIds](std::string& id) {
        if (const auto found = newIds.find(id); found != newIds.end())
            id = found->second;
    };
    for (const auto& tile : lobby.tiles) {
        for (const TileObjectPtr& object : tile->objects) {
            rename(object->id);
            std::ranges::for_each(object->linkedObjectIds, rename);
        }
    }
}

} // namespace

std::vector<std::string> Targets(const Level& lobby, std::string_view kind) {
    std::vector<std::string> targets;
    if (const Result<LevelContent> content = FromJson<LevelContent>(lobby.jsonDefinition)) {
        for (const TileObjectPtr& gate : GatesOf(*content, kind))
            targets.push_back(TargetOf(*gate, kind));
    }
    return targets;
}

bool Connect(Level& lobby, std::string_view kind, const std::vector<std::string>& targets) {
    const Result<LevelContent> content = FromJson<LevelContent>(lobby.jsonDefinition);
    if (!content)
        return false;
    std::vector<TileObjectPtr> free = GatesOf(*content, kind);
    std::vector<std::string> missing = targets;
    std::erase_if(free, [&](const TileObjectPtr& gate) {
        const std::string target = TargetOf(*gate, kind);
        std::erase(missing, target);
        return Contains(targets, target);
    });
    TextMap<std::string> newIds;
    for (size_t i = 0; i < free.size(); ++i) {
        const std::string id = std::string(kind) + (i < missing.size() ? missing[i] : "." + std::to_string(i + 1));
        if (id != free[i]->id)
            newIds[free[i]->id] = id;
    }
    if (newIds.empty())
        return false;
    Rename(*content, newIds);
    lobby.jsonDefinition = ToJson(*content);
    return true;
}

} // namespace warren::LobbyGates
