#pragma once

#include "core/Direction.h"

#include <string>
#include <utility>
#include <vector>

namespace warren {

class LevelGame;

// Moves that are made in given ticks, for example "20:E,22:N". If the rabbit can't take a move in its
// tick, the move is dropped.
class TimedMoves {
public:
    // Throws std::invalid_argument, with a message about the error, if the text is invalid.
    explicit TimedMoves(const std::string& text);

    void BeforeTick(LevelGame& game) const;
    bool AreOver(int tick) const;

private:
    std::vector<std::pair<int, Direction>> _moves;
};

// Splits a text such as "34:round.png" into the tick and the text after the colon. Throws std::invalid_argument if the
// tick or the text is missing.
std::pair<int, std::string> SplitAtTick(const std::string& text);

} // namespace warren
