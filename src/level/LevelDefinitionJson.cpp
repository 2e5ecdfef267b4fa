#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "level/LevelDefinition.h"
#include "level/LevelMending.h"

#include <set>

namespace warren {

namespace {

// Room for a full level of the greatest size.
constexpr JsonLimits LevelLimits = {.bytes = 8 << 20, .values = 500'000};

} // namespace

std::string LevelDefinition::ToJson() const {
    return warren::ToJson<LevelContent>(*this);
}

Result<std::unique_ptr<LevelDefinition>> LevelDefinition::FromJson(std::string_view json, Coordinate gridSize) {
    Result<LevelContent> content = warren::FromJson<LevelContent>(json, LevelLimits);
    if (!content)
        return Failure{"The level cannot be read: " + content.Error()};

    content->gridSize = gridSize;
    LevelMending mending = MendLevel(*content);
    if (mending.failure)
        return Failure{"The level cannot be read: " + mending.failure->message};
    if (!mending.changes.empty())
        Logger::Warn("LevelDefinition", "The level had faults: " + mending.changes);
    return FromContent(std::move(*content));
}

std::unique_ptr<LevelDefinition> LevelDefinition::Clone() const {
    return FromContent(warren::Clone<LevelContent>(*this));
}

std::unique_ptr<LevelDefinition> LevelDefinition::FromContent(LevelContent content) {
    auto level = std::make_unique<LevelDefinition>(std::move(content));
    level->theme = MendTheme(level->theme);
    level->PopulateReferenceData();
    level->UpdateCachedData();

    // Within a tile a layer holds one object that is no item, and none above an item that came first. The data found
    // above still counts what goes here: the places in the list of gold are part of what players have saved.
    for (const auto& tile : level->tiles) {
        std::set<TileLayer> taken;
        std::erase_if(tile->objects, [&level, &taken](const TileObjectPtr& object) {
            const bool isFree = taken.insert(object->layer).second;
            if (isFree || object->IsItem())
                return false;
            level->_index.Remove(*object);
            return true;
        });
    }

    for (auto& [id, group] : level->linkedGroundGroupById)
        group.id = id;
    if (level->linkedHoleIdPairs.empty())
        level->linkedHoleIdPairs = level->GetLinkedHoleIdPairs();
    return level;
}

} // namespace warren
