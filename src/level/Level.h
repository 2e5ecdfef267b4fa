#pragma once

#include "core/Coordinate.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "engine/Result.h"
#include "level/Theme.h"
#include "level/UserLevelReplay.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class LevelDefinition;

// The round in which the author proved that the level can be won.
struct LevelValidation {
    std::vector<std::string> groundIds; // ground that the rabbit has stepped on
    int32_t definitionHash = 0;         // hash of the content that was won
    std::optional<UserLevelReplay> replay;
};

// Statistics that the server counts.
struct LevelStats {
    int32_t players = 0;
    int32_t winnerPct = 0;
    int32_t upVotes = 0;
    int32_t downVotes = 0;
    std::string timePlayedString;
    int32_t builderGoldTips = 0;
    int32_t builderGemTips = 0;
};

// A level as the server stores it.
struct Level {
    std::string id;
    std::string name;
    std::string jsonDefinition; // the content, see LevelDefinition
    Theme theme = Theme::Universal;
    Coordinate gridSize;
    std::optional<LevelValidation> validation;
    std::string iconName;
    int32_t definitionHash = 0; // hash of the current content
    std::vector<std::string> tags;
    bool isKingdom = false; // whether the level belongs to the kingdom, and not to a player
    bool isLobby = false;
    OrderedMap<int32_t> objectCountByName;
    std::string publishedAt;              // ISO 8601
    std::optional<int32_t> publishedHash; // hash of the published content; only the author gets it
    std::string sharingToken;
    bool hasHint = false;
    int32_t hintNotificationAttempt = 5; // a hint is offered from this attempt on
    JsonText owner;                      // the author's user record
    JsonText ownerRabbit;                // the item that the author's rabbit wears
    std::optional<LevelStats> stats;

    Level();
    // Creates a level with a new id on a square grid.
    Level(std::string_view json, int32_t gridDimension);

    Result<std::unique_ptr<LevelDefinition>> LoadLevelDefinition() const;

    // Stores the content, and the fields that are derived from it.
    void StoreLevelDefinition(const LevelDefinition& definition);

    bool IsPublished() const { return !publishedAt.empty(); }
    bool IsValidated() const { return validation && validation->definitionHash == definitionHash; }
    // Whether the level can be published. Its current content must have been won. A published level must be withdrawn
    // first, unless it is a kingdom level.
    bool CanPublish() const { return (!IsPublished() || isKingdom) && IsValidated(); }

    std::string ToString() const;
};

template<> Record<LevelValidation> Describe();
template<> Record<LevelStats> Describe();
template<> Record<Level> Describe();

} // namespace warren
