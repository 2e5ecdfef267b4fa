/*
 * Feeds a written list of moves to a game, at most one letter per tick.
 */
#include "play/MoveList.h"

#include "play/LevelGame.h"

#include <string_view>

namespace warren {

void MoveList::BeforeTick(LevelGame& game) {
    if (_wait > 0) {
        --_wait;
        return;
    }
    if (_next == _moves.size() || !game.IsPlayerAtRest())
        return;

    const char letter = _moves[_next];
    // This tick is the first of the 15, so 14 remain.
    if (letter == '.')
        _wait = TicksOfAWait - 1;
    else if (!game.Move(static_cast<Direction>(std::string_view(Letters).find(letter) + 1)))
        return;
    ++_next;
}

} // namespace warren
