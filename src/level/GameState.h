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

// The level that is being played, and the round in it.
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

    Event<Impact> onImpact; // felt by the player

    void Start(bool resetTime);

    // While time is recorded, frames and steps count towards the round. Pausing twice counts the time once.
    void StartRecordingTime();
    void StopRecordingTime();
    bool IsRecordingTime() const { return _isRecordingTime; }

    // Only the first end of a round counts; false for any other.
    bool End(EndResult endResult, const TileObjectPtr& destroyer = nullptr);
    bool HasEnded() const { return _hasEnded; }

    virtual bool ShouldUseAI() const { return true; }
    virtual void OnItemFound(const TileObject& item);
    virtual bool HasFoundGoldId(std::string_view) const { return false; }
    virtual void OnEndPortalReached(PortalComponent* portal);

private:
    bool _isRecordingTime = false;
    bool _hasEnded = false;
    std::chrono::steady_clock::time_point _recordingSince; // unlike the time of day, it never jumps
};

} // namespace warren
