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

// All rounds that a player played from entering a level to leaving it.
struct UserLevelSession {
    std::string id;
    std::vector<UserLevelReplay> replays;
    int32_t tickDuration = 0;
    int32_t stepCount = 0;
    int32_t levelDefinitionHash = 0;           // of the content that was played
    std::optional<Coordinate> startCoordinate; // in a lobby
    std::optional<ZiduzezoUser> user;          // told to those who watch
    OrderedMap<int32_t> questAmountById;       // what was done for quests that levels count

    bool HasReplays() const { return !replays.empty(); }

    UserLevelSession() = default;
    UserLevelSession(int32_t definitionHash, std::vector<UserLevelReplay> rounds);
};

struct SessionsResponse {
    std::vector<UserLevelSession> sessions;
    Level level; // as they were played in it: its author may have changed it since
};

// A session to watch, with what it was played in.
struct LevelSessionResponse {
    UserLevelSession session;
    Level level;
};

template<> Record<UserLevelSession> Describe();
template<> Record<LevelSessionResponse> Describe();
template<> Record<SessionsResponse> Describe();

} // namespace warren
