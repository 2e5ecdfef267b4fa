#pragma once

#include "backend/records/User.h"
#include "core/Coordinate.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"
#include "level/UserLevelReplay.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

// All rounds that a player has played between entering and leaving a level.
struct UserLevelSession {
    std::string id;
    std::vector<UserLevelReplay> replays;
    int32_t tickDuration = 0;
    int32_t stepCount = 0;
    int32_t levelDefinitionHash = 0;           // hash of the level's content when it was played
    std::optional<Coordinate> startCoordinate; // only in a lobby
    std::optional<ZiduzezoUser> user;          // only set when the session is sent to spectators
    OrderedMap<int32_t> questAmountById;       // progress that the rounds made in the player's quests, by quest id

    bool HasReplays() const { return !replays.empty(); }

    UserLevelSession() = default;
    UserLevelSession(int32_t definitionHash, std::vector<UserLevelReplay> rounds);
};

struct SessionsResponse {
    std::vector<UserLevelSession> sessions;
    Level level; // the version that was played; the author may have changed the level later
};

// A session to watch, and its level.
struct LevelSessionResponse {
    UserLevelSession session;
    Level level;
};

template<> Record<UserLevelSession> Describe();
template<> Record<LevelSessionResponse> Describe();
template<> Record<SessionsResponse> Describe();

} // namespace warren
