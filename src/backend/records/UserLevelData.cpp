/*
 * Lists the members of a player's level record and of the response to its update, with one
 * Describe() specialisation for each type.
 */
#include "backend/records/UserLevelData.h"

#include "engine/Record.h"

namespace warren {

// The names wonAt and skippedAt matter most for progress, because IsDone() is true as soon as
// either is filled. Optional members such as bestTime can be unset, which differs from a time of
// 0.
template<> Record<UserLevelData> Describe() {
    return {
        {"id", &UserLevelData::id},
        {"wonAt", &UserLevelData::wonAt},
        {"hintUsedAt", &UserLevelData::hintUsedAt},
        {"slowTimeUsedAt", &UserLevelData::slowTimeUsedAt},
        {"skippedAt", &UserLevelData::skippedAt},
        {"goldFoundMask", &UserLevelData::goldFoundMask},
        {"gemFoundMask", &UserLevelData::gemFoundMask},
        {"plays", &UserLevelData::plays},
        {"playsUntilWin", &UserLevelData::playsUntilWin},
        {"timePlayed", &UserLevelData::timePlayed},
        {"timePlayedUntilWin", &UserLevelData::timePlayedUntilWin},
        {"bestTime", &UserLevelData::bestTime},
        {"rating", &UserLevelData::rating},
        {"builderTip", &UserLevelData::builderTip},
        {"builderTipCurrencyType", &UserLevelData::builderTipCurrencyType},
    };
}

// This type has no optional members: the amounts start at 0 and the rewards as an empty list.
template<> Record<UpdateUserLevelDataResponse> Describe() {
    return {
        {"goldRemaining", &UpdateUserLevelDataResponse::goldRemaining},
        {"gemsRemaining", &UpdateUserLevelDataResponse::gemsRemaining},
        {"goldLater", &UpdateUserLevelDataResponse::goldLater},
        {"rewards", &UpdateUserLevelDataResponse::rewards},
    };
}

} // namespace warren
