/*
 * Tracks one round from start to end. Start opens the round and its clock, the clock can be
 * stopped and started again in between, and End records the result once. Everything that outlives
 * the round is written to roundResult.
 */
#include "level/GameState.h"

#include "core/Logger.h"

namespace warren {

GameState::GameState(std::shared_ptr<Level> playedLevel, std::shared_ptr<LevelDefinition> definition,
                     std::string sessionId)
    : level(std::move(playedLevel)), levelDefinition(std::move(definition)) {
    roundResult.sessionId = std::move(sessionId);
}

// Without resetTime the earlier times stay, and the new stretch is added to them.
void GameState::Start(bool resetTime) {
    isRoundActive = true;
    if (resetTime)
        roundResult.time = roundResult.fixedTime = roundResult.realDuration = 0;
    StartRecordingTime();
}

void GameState::StartRecordingTime() {
    _isRecordingTime = true;
    _recordingSince = std::chrono::steady_clock::now();
    roundResult.startedAt = std::chrono::system_clock::now();
}

void GameState::StopRecordingTime() {
    using std::chrono::duration_cast, std::chrono::milliseconds;
    if (!_isRecordingTime)
        return;
    _isRecordingTime = false;
    const auto duration = duration_cast<milliseconds>(std::chrono::steady_clock::now() - _recordingSince);
    // Adds up milliseconds over all stretches: 1500 ms, a pause and then 2000 ms give 3500,
    // without the pause.
    roundResult.realDuration += static_cast<float>(duration.count());
}

// The first result stands; a later call changes nothing. The clock isn't stopped here.
bool GameState::End(EndResult endResult, const TileObjectPtr& destroyer) {
    if (_hasEnded) {
        LogWarning(*this, "Round has already ended!");
        return false;
    }
    _hasEnded = true;
    roundResult.destroyer = destroyer;
    roundResult.endResult = endResult;
    roundResult.endedAt = std::chrono::system_clock::now();
    return true;
}

void GameState::OnItemFound(const TileObject& item) {
    onImpact.Raise(item.IsItemType(ItemType::Reward) ? Impact::Light : Impact::Tick);
}

// Reaching the portal after using a hint is recorded as UseHint, not as Win.
void GameState::OnEndPortalReached(PortalComponent*) {
    End(roundResult.hintUsed ? EndResult::UseHint : EndResult::Win);
}

} // namespace warren
