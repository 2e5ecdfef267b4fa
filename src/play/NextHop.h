#pragma once

#include "core/Direction.h"
#include "simulation/entities/movement/MoveOperation.h"

namespace warren {

class LevelEntity;

// The hop that the player has asked for last. It is offered to his rabbit at once, as it may hurry the one before. Who
// is thrown back or slides can't take it yet; then it waits a moment, but not for longer than it takes to change one's
// mind. Before a lock that he has opened it waits until the key has turned.
class NextHop {
public:
    void Ask(Direction direction) { *this = NextHop(direction); }
    void Forget() { *this = {}; }

    Direction GetDirection() const { return _direction; }
    bool IsDue(const LevelEntity& player) const;
    void OnOffered(const LevelEntity& player);

    // Once a frame.
    void Advance(const LevelEntity& player, float seconds);

    NextHop() = default;

private:
    explicit NextHop(Direction direction) : _direction(direction) {}

    bool IsTaken(const LevelEntity& player) const;

    Direction _direction = Direction::None;
    float _age = 0;
    MoveOperationPtr _offer; // the rabbit may refuse it in its next tick
};

} // namespace warren
