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

// The author's round that proved the level can be won.
struct LevelValidation {
    std::vector<std::string> groundIds; // where the rabbit has been
    int32_t definitionHash = 0;         // of the content that was won
    std::optional<UserLevelReplay> replay;
};

// Counted by the server.
struct LevelStats {
    int32_t players = 0;
    int32_t winnerPct = 0;
    int32_t upVotes = 0;
    int32_t downVotes = 0;
    std::string timePlayedString;
    int32_t builderGoldTips = 0;
    int32_t builderGemTips = 0;
};

// A level as the server keeps it.
struct Level {
    std::string id;
    std::string name;
    std::string jsonDefinition; // the content
    Theme theme = Theme::Universal;
    Coordinate gridSize;
    std::optional<LevelValidation> validation;
    std::string iconName;
    int32_t definitionHash = 0; // of the current content
    std::vector<std::string> tags;
    bool isKingdom = false; // one of the game's own
    bool isLobby = false;
    OrderedMap<int32_t> objectCountByName;
    std::string publishedAt;              // ISO 8601
    std::optional<int32_t> publishedHash; // of the content that players have; only its author is told
    std::string sharingToken;
    bool hasHint = false;
    int32_t hintNotificationAttempt = 5; // from this attempt on a hint is offered
    JsonText owner;                      // the author's user record
    JsonText ownerRabbit;                // the item that the author's rabbit wears
    std::optional<LevelStats> stats;

    Level();
    // With a new id, on a square grid.
    Level(std::string_view json, int32_t gridDimension);

    Result<std::unique_ptr<LevelDefinition>> LoadLevelDefinition() const;

    // Takes over the content and everything about it that is stored beside it.
    void StoreLevelDefinition(const LevelDefinition& definition);

    bool IsPublished() const { return !publishedAt.empty(); }
    bool IsValidated() const { return validation && validation->definitionHash == definitionHash; }
    // A published level of a player has to be withdrawn first.
    bool CanPublish() const { return (!IsPublished() || isKingdom) && IsValidated(); }

    std::string ToString() const;
};

template<> Record<LevelValidation> Describe();
template<> Record<LevelStats> Describe();
template<> Record<Level> Describe();

} // namespace warren
