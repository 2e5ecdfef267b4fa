/*
 * Turns a level into JSON and back, and builds the levels for both FromJson and Clone in
 * FromContent. Parsed content gets its grid size and is mended before it becomes a level, and
 * kinds are filled in before data is derived from them.
 */
#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "level/LevelDefinition.h"
#include "level/LevelMending.h"
#include "level/LevelReading.h"
#include "level/LocalBuilderItemManager.h"

namespace warren {

std::string LevelDefinition::ToJson() const {
    return warren::ToJson<LevelContent>(*this);
}

Result<std::unique_ptr<LevelDefinition>> LevelDefinition::FromJson(std::string_view json, Coordinate gridSize) {
    Result<LevelContent> content = warren::FromJson<LevelContent>(json, LevelLimits);
    if (!content)
        return Failure{"The level cannot be read: " + content.Error()};

    content->gridSize = gridSize;
    LevelMending mending = MendLevel(*content, LocalBuilderItemManager::FindKind);
    if (mending.failure)
        return Failure{"The level cannot be read: " + mending.failure->message};
    if (!mending.changes.empty())
        Logger::Warn("LevelDefinition", "The level had faults: " + mending.changes);
    return FromContent(std::move(*content));
}

// A copied index would still point to the objects of the original, so the clone gets its own
// through FromContent.
std::unique_ptr<LevelDefinition> LevelDefinition::Clone() const {
    return FromContent(warren::Clone<LevelContent>(*this));
}

std::unique_ptr<LevelDefinition> LevelDefinition::FromContent(LevelContent content) {
    auto level = std::make_unique<LevelDefinition>(std::move(content));
    level->theme = MendTheme(level->theme);
    level->PopulateReferenceData();
    level->UpdateCachedData();

    // The data found above still counts what goes here: the places in the list of gold are part of what players have
    // saved.
    for (const auto& tile : level->tiles)
        KeepOneInEachLayer(*tile, [&level](const TileObject& object) { level->_index.Remove(object); });

    // Makes the stored id match the key, by which groups are looked up.
    for (auto& [id, group] : level->linkedGroundGroupById)
        group.id = id;
    // Derives pairs just for content that has none, so stored positions survive.
    if (level->linkedHoleIdPairs.empty())
        level->linkedHoleIdPairs = level->GetLinkedHoleIdPairs();
    return level;
}

} // namespace warren
