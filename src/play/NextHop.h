#pragma once

#include "core/Direction.h"
#include "simulation/entities/movement/MoveOperation.h"

namespace warren {

class LevelEntity;

// The hop that the player has asked for last. It is offered to his rabbit at once, as it may hurry the one before. Who
// is thrown back or slides can't take it yet; then it waits a moment, but not for longer than it takes to change one's
// mind. Who struggles in a web takes it as soon as he is free, and who has nudged a charmed one as soon as that has
// made way. Whoever opens a lock wants to go through: once the key has turned he does, and then makes the hop that was
// asked for meanwhile, unless that leads back. Who only asks again just as he goes in hasn't seen it yet. One into the
// liquid isn't made if it was asked for before one could see that he was thrown back: it was meant for another tile.
class NextHop {
public:
    void Ask(Direction direction);
    void Forget();

    Direction GetDirection() const { return _direction; }
    bool IsDue(const LevelEntity& player) const;
    void OnOffered(const LevelEntity& player);

    // Once a frame.
    void Advance(const LevelEntity& player, float seconds);

private:
    static constexpr float QuickestGlance = 0.3f; // seconds

    void Choose(Direction direction);
    void ChooseNext();
    void GoThroughLock();
    bool IsMistaken(const LevelEntity& player) const;
    bool IsTaken(const LevelEntity& player) const;
    bool HasOpenedLock(const LevelEntity& player) const;

    Direction _direction = Direction::None;
    Direction _taken = Direction::None;       // the hop before
    Direction _throughLock = Direction::None; // the one that he makes by himself
    Direction _behindLock = Direction::None;  // the one after it
    bool _isKeyTurning = false;
    float _age = 0;
    float _sinceThrownBack = QuickestGlance;
    float _sinceKeyTurned = 1;
    MoveOperationPtr _offer; // the rabbit may refuse it in its next tick
};

} // namespace warren
