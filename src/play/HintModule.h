#pragma once

#include "core/Coordinate.h"
#include "core/Direction.h"
#include "engine/Event.h"

#include <optional>

namespace warren {

class GameplayManager;
class LevelEntity;

// Lets a replay teach: a guide walks ahead of the rabbit, and before each move the level stands still until he is
// there. He changes nothing in the round.
class HintModule {
public:
    enum class HintState { None, AwaitingReplayInput, AwaitingPlayerInput, AwaitingFixedUpdate };

    float playerInputDelay = 0.25f; // from the guide's step to the rabbit's, in seconds; longer after what matters

    explicit HintModule(GameplayManager& manager) : _manager(manager) {}

    bool IsActive() const { return _state != HintState::None; }
    // The level stands still meanwhile.
    bool IsAwaitingPlayerInput() const { return _state == HintState::AwaitingPlayerInput; }

    // With the level set up and its replay playing.
    void Begin();
    void Stop();

    // Whether the level has to stand still before that tick. Once each fixed step.
    bool HoldsTick(int tick);
    void Update(float seconds);
    void OnInputPlayed();

private:
    void SpawnBramblewick();
    void ListenForWhatMatters();
    Vector2 NextStep(Direction direction) const;
    void MoveBramblewickToNextStep(Direction direction);
    void KeepAhead();
    void DestroyBramblewick();

    GameplayManager& _manager;
    HintState _state = HintState::None;
    float _secondsToInput = 0;
    bool _hasMattered = false;                 // what happened since the last move
    float _secondsToCall = 0;                  // he calls when he has gone ahead, never while the rabbit has to wait
    std::optional<Direction> _nextDirection;   // of the move to come
    std::optional<Coordinate> _ahead;          // where the guide went while the rabbit was under way
    bool _hasToWait = false;                   // once the rabbit has arrived
    LevelEntity* _bramblewickEntity = nullptr; // the guide, while there is a hint
    Subscription _heard;
};

} // namespace warren
