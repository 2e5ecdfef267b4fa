#pragma once

#include "core/Coordinate.h"
#include "core/Direction.h"
#include "engine/Event.h"

#include <optional>

namespace warren {

class GameplayManager;
class LevelEntity;

// Shows a replay as a hint: a guide walks ahead of the rabbit. Before each move, the level stands still until the guide
// has moved to the next tile. The guide doesn't influence the round.
class HintModule {
public:
    enum class HintState { None, AwaitingReplayInput, AwaitingPlayerInput, AwaitingFixedUpdate };

    float playerInputDelay = 0.25f; // seconds between the guide's step and the rabbit's; longer after important events

    explicit HintModule(GameplayManager& manager) : _manager(manager) {}

    bool IsActive() const { return _state != HintState::None; }
    // Whether the level stands still until the rabbit's next move.
    bool IsAwaitingPlayerInput() const { return _state == HintState::AwaitingPlayerInput; }

    // Call this when the level is set up and its replay is playing.
    void Begin();
    void Stop();

    // Whether the level has to stand still instead of running this tick. Call this once per fixed step.
    bool HoldsTick(int tick);
    void Update(float seconds);
    void OnInputPlayed();

private:
    void SpawnBramblewick();
    void ListenForEvents();
    Vector2 NextStep(Direction direction) const;
    void MoveBramblewickToNextStep(Direction direction);
    void KeepGuideAhead();
    void DestroyBramblewick();

    GameplayManager& _manager;
    HintState _state = HintState::None;
    float _secondsToInput = 0;
    bool _hasEventHappened = false;            // whether something worth seeing has happened since the last move
    float _secondsToCall = 0;                  // seconds until the guide asks the player to follow
    std::optional<Direction> _nextDirection;   // direction of the next move
    std::optional<Coordinate> _ahead;          // the tile to which the guide went while the rabbit was still moving
    bool _hasToWait = false;                   // whether the guide must still play its waiting animation
    LevelEntity* _bramblewickEntity = nullptr; // the guide; null if there is no hint
    Subscription _heard;
};

} // namespace warren
