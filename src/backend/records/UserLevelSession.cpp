/*
 * Adds up the rounds of a level visit into session totals, and maps the session and the two
 * responses that carry it to named record fields.
 */
#include "backend/records/UserLevelSession.h"

#include "engine/Record.h"

#include <utility>

namespace warren {

UserLevelSession::UserLevelSession(int32_t definitionHash, std::vector<UserLevelReplay> rounds)
    : replays(std::move(rounds)), levelDefinitionHash(definitionHash) {
    // Reads the member `replays`, because `rounds` has already been moved from. The totals start
    // at 0 through their member initializers, so a session without rounds keeps 0, while rounds of
    // 300 and 450 ticks give a `tickDuration` of 750.
    for (const UserLevelReplay& replay : replays) {
        tickDuration += replay.tickDuration;
        stepCount += replay.stepCount;
    }
}

template<> Record<UserLevelSession> Describe() {
    return {
        {"id", &UserLevelSession::id},
        {"replays", &UserLevelSession::replays},
        {"tickDuration", &UserLevelSession::tickDuration},
        {"stepCount", &UserLevelSession::stepCount},
        {"levelDefinitionHash", &UserLevelSession::levelDefinitionHash},
        {"startCoordinate", &UserLevelSession::startCoordinate},
        {"user", &UserLevelSession::user},
        {"questAmountById", &UserLevelSession::questAmountById, Field::OmitEmpty},
    };
}

template<> Record<SessionsResponse> Describe() {
    return {{"sessions", &SessionsResponse::sessions}, {"level", &SessionsResponse::level}};
}

template<> Record<LevelSessionResponse> Describe() {
    return {
        {"session", &LevelSessionResponse::session},
        {"level", &LevelSessionResponse::level},
    };
}

} // namespace warren
