#pragma once

#include "engine/Event.h"
#include "engine/input/Impact.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"
#include "level/RoundResult.h"

#include <chrono>
#include <memory>
#include <set>
#include <string>
#include <string_view>

namespace warren {

class PortalComponent;

// The level that is being played, and its current round.
class GameState {
public:
    GameState() = default;
    GameState(std::shared_ptr<Level> playedLevel, std::shared_ptr<LevelDefinition> definition, std::string sessionId);
    virtual ~GameState() = default;

    std::shared_ptr<Level> level;
    std::shared_ptr<LevelDefinition> levelDefinition;
    RoundResult roundResult;
    std::set<std::string> playerGroundIdsTouched;
    bool isRoundActive = false;

    Event<Impact> onImpact; // raised when the player's device should vibrate

    void Start(bool resetTime);

    // Starts and stops the clock of the round. Stopping it twice does no harm.
    void StartRecordingTime();
    void StopRecordingTime();
    bool IsRecordingTime() const { return _isRecordingTime; }

    // Ends the round. Returns false if it has already ended.
    bool End(EndResult endResult, const TileObjectPtr& destroyer = nullptr);
    bool HasEnded() const { return _hasEnded; }

    virtual bool ShouldUseAI() const { return true; }
    virtual void OnItemFound(const TileObject& item);
    virtual bool HasFoundGoldId(std::string_view) const { return false; }
    virtual void OnEndPortalReached(PortalComponent* portal);

private:
    bool _isRecordingTime = false;
    bool _hasEnded = false;
    std::chrono::steady_clock::time_point _recordingSince; // a steady clock, because the system time may jump
};

} // namespace warren
