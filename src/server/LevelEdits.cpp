#include "server/LevelEdits.h"

#include "engine/RecordJson.h"
#include "level/LevelContent.h"
#include "level/LevelDefinition.h"
#include "server/Changes.h"
#include "server/LevelRecords.h"

#include <algorithm>
#include <utility>

namespace warren::LevelEdits {

namespace {

using enum RequestError::Code;

// Contained objects included. The catalogue belongs to the game's thread, so this doesn't ask it.
OrderedMap<int32_t> CountObjects(const std::string& jsonDefinition) {
    const Result<LevelContent> content = FromJson<LevelContent>(jsonDefinition);
    if (!content || NameOf(content->theme).empty())
        throw Refusal{400, "Errors/LEVEL_DAMAGED", InvalidLevelDefinition};
    OrderedMap<int32_t> counts;
    for (const auto& tile : content->tiles) {
        if (!tile)
            throw Refusal{400, "Errors/LEVEL_DAMAGED", InvalidLevelDefinition};
        for (const TileObjectPtr& object : tile->objects) {
            if (!object)
                throw Refusal{400, "Errors/LEVEL_DAMAGED", InvalidLevelDefinition};
            ++counts[object->name];
            if (object->containedObject && object->containedObject->IsValid())
                ++counts[object->containedObject->name];
        }
    }
    return counts;
}

void CheckLimits(const Level& level) {
    constexpr size_t LongestName = 100;
    constexpr size_t MostTags = 20;
    constexpr size_t LongestTag = 50;
    if (level.name.empty() || level.name.size() > LongestName)
        throw Refusal{400, "Errors/LENGTH_LEVEL_NAME", InvalidLength};
    const auto isGood = [](int32_t side) { return side > 0 && side <= LevelDefinition::MaxGridSide; };
    const auto isLong = [](const std::string& tag) { return tag.size() > LongestTag; };
    if (!isGood(level.gridSize.x) || !isGood(level.gridSize.y) || level.tags.size() > MostTags ||
        std::ranges::any_of(level.tags, isLong) || NameOf(level.theme).empty())
        throw Refusal{400, "Errors/LEVEL_DAMAGED", InvalidLevelDefinition};
}

} // namespace

void Apply(Level& level, const JsonText& changes) {
    Level sent = level;
    ReadChanges(changes, sent);
    CheckLimits(sent);
    if (sent.jsonDefinition != level.jsonDefinition)
        level.objectCountByName = CountObjects(sent.jsonDefinition);
    level.name = std::move(sent.name);
    level.jsonDefinition = std::move(sent.jsonDefinition);
    level.theme = sent.theme;
    level.gridSize = sent.gridSize;
    level.tags = std::move(sent.tags);
    level.definitionHash = sent.definitionHash;
    level.validation = std::move(sent.validation);

    // The author's own round is the hint.
    level.hasHint = level.IsValidated() && level.validation->replay;
    if (level.hasHint)
        level.validation->replay->id = level.id;
}

std::optional<Refusal> WhyNotReady(const Level& level) {
    if (!level.IsValidated())
        return Refusal{400, "Errors/NOT_VALIDATED", NotValidated};
    const int32_t* gold = level.objectCountByName.Find("gold");
    if (!gold || *gold != LevelRecords::GoldPieces)
        return Refusal{400, "Errors/GOLD_COUNT", InvalidGoldCount};
    return {};
}

} // namespace warren::LevelEdits
