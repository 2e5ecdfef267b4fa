/*
 * Moves a level between its stored form and an editable LevelDefinition. The content is kept as
 * JSON text, which LoadLevelDefinition parses on demand and StoreLevelDefinition writes back
 * together with the fields derived from it. The rest creates new levels, describes one for logs,
 * and lists the stored fields of a level, its validation and its statistics.
 */
#include "level/Level.h"

#include "core/StringExtensions.h"
#include "engine/RecordJson.h"
#include "level/LevelDefinition.h"

namespace warren {

namespace {

// Number of characters in the random id of a new level.
constexpr int IdLength = 16;

// The only field of the author's record that a level needs.
struct Owner {
    std::string usernameDisplay;
};

} // namespace

template<> Record<Owner> Describe() {
    return {{"usernameDisplay", &Owner::usernameDisplay}};
}

// The other constructor delegates to this one, so its levels start with the same rabbit item.
Level::Level() : ownerRabbit{R"({"itemClass":"rabbit","skinName":"marigold"})"} {}

Level::Level(std::string_view json, int32_t gridDimension) : Level() {
    id = StringExtensions::RandomAlphaNumericString(IdLength);
    jsonDefinition = json;
    theme = Theme::Forest;
    gridSize = {gridDimension, gridDimension};
}

// Parses the text anew at each call, so edits to the returned definition don't reach the level
// until they are passed to StoreLevelDefinition. The result can be an error.
Result<std::unique_ptr<LevelDefinition>> Level::LoadLevelDefinition() const {
    return LevelDefinition::FromJson(jsonDefinition, gridSize);
}

// All derived fields must be replaced together. Once definitionHash changes, a validation made for
// the earlier content no longer matches, so IsValidated turns false and the level must be won
// again before it can be published.
void Level::StoreLevelDefinition(const LevelDefinition& definition) {
    theme = definition.theme;
    gridSize = definition.gridSize;
    jsonDefinition = definition.ToJson();
    definitionHash = definition.GetHashCode();
    objectCountByName = definition.ObjectCountByName();
}

std::string Level::ToString() const {
    // An empty owner is read as an empty object. If the text can't be parsed, the author's name is
    // left blank instead of failing.
    const Result<Owner> author = FromJson<Owner>(owner.text.empty() ? "{}" : owner.text);
    return StringExtensions::Bracketed(id + " | " + sharingToken + " | " + name + " by " +
                                       (author ? author->usernameDisplay : "") + " ");
}

template<> Record<LevelValidation> Describe() {
    return {
        {"groundIds", &LevelValidation::groundIds},
        {"definitionHash", &LevelValidation::definitionHash},
        {"replay", &LevelValidation::replay},
    };
}

template<> Record<LevelStats> Describe() {
    return {
        {"players", &LevelStats::players},
        {"winnerPct", &LevelStats::winnerPct},
        {"upVotes", &LevelStats::upVotes},
        {"downVotes", &LevelStats::downVotes},
        {"timePlayedString", &LevelStats::timePlayedString},
        {"builderGoldTips", &LevelStats::builderGoldTips},
        {"builderGemTips", &LevelStats::builderGemTips},
    };
}

template<> Record<Level> Describe() {
    return {
        {"id", &Level::id},
        {"name", &Level::name},
        {"jsonDefinition", &Level::jsonDefinition, Field::Updatable | Field::UpTo(1024)},
        {"theme", &Level::theme, Field::Updatable},
        {"gridSize", &Level::gridSize, Field::Updatable},
        {"validation", &Level::validation, Field::Updatable},
        {"iconName", &Level::iconName, Field::Updatable},
        {"definitionHash", &Level::definitionHash, Field::Updatable},
        {"tags", &Level::tags, Field::Updatable},
        {"isKingdom", &Level::isKingdom},
        {"isLobby", &Level::isLobby},
        {"objectCountByName", &Level::objectCountByName, Field::OmitEmpty},
        {"publishedAt", &Level::publishedAt},
        {"publishedHash", &Level::publishedHash},
        {"sharingToken", &Level::sharingToken},
        {"hasHint", &Level::hasHint},
        {"hintNotificationAttempt", &Level::hintNotificationAttempt},
        {"owner", &Level::owner, Field::UpTo(8)},
        {"ownerRabbit", &Level::ownerRabbit, Field::UpTo(8)},
        {"stats", &Level::stats},
    };
}

} // namespace warren
