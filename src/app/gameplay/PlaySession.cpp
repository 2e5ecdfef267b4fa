#include "app/gameplay/PlaySession.h"

#include "app/gameplay/LevelQuests.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/records/User.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "level/Level.h"
#include "shell/App.h"

#include <utility>

namespace warren {

namespace {

std::string NewId() {
    constexpr int Length = 32;
    return StringExtensions::RandomAlphaNumericString(Length);
}

// Total duration of the recordings, in ticks. Rounds in slow time count as 0, because they aren't recorded.
int32_t TicksToWatch(const UserLevelSession& session) {
    int32_t ticks = 0;
    for (const UserLevelReplay& round : session.replays)
        ticks += round.jsonReplay.empty() ? 0 : round.tickDuration;
    return ticks;
}

} // namespace

void PlaySession::Begin() {
    _id = NewId();
    _userId = User::Current().id;
}

// Drops the recordings if the session is too short to be worth watching. Its rounds still count for quests.
void PlaySession::Keep(const Level& level, const std::vector<UserLevelReplay>& rounds) const {
    if (!isEnabled || _userId.empty() || rounds.empty())
        return;
    UserLevelSession session(level.definitionHash, rounds);
    const int32_t shortest = level.isKingdom ? 5 : 300;
    if (const int32_t ticks = TicksToWatch(session); ticks < shortest) {
        LogInfo(*this, "Session is too short to save (" + std::to_string(ticks) + " ticks)");
        for (UserLevelReplay& round : session.replays)
            round.jsonReplay.clear();
    }
    session.id = _id;
    session.startCoordinate = startCoordinate;
    if (quests)
        session.questAmountById = quests->AmountById();
    UnsentPlay play{.userId = _userId, .levelId = level.id, .data = {}, .changes = {}, .session = std::move(session)};
    AppOf(*this).Client<UnsentPlays>().Keep(_id, std::move(play));
}

Task<std::optional<RequestFailureInfo>> PlaySession::Send() {
    if (quests)
        quests->BeginAnew();
    return AppOf(*this).Client<UnsentPlays>().Send(std::exchange(_id, NewId()));
}

} // namespace warren
