#pragma once

#include "core/Direction.h"

#include <string>
#include <utility>
#include <vector>

namespace warren {

class LevelGame;

// Moves at ticks of their own, as fast as fingers can be: "20:E,22:N". One that the rabbit doesn't take then is lost.
class TimedMoves {
public:
    // Throws std::invalid_argument with what is wrong about the text.
    explicit TimedMoves(const std::string& text);

    void BeforeTick(LevelGame& game) const;
    bool AreOver(int tick) const;

private:
    std::vector<std::pair<int, Direction>> _moves;
};

// "34:round.png": what is to happen at a tick. Throws as above.
std::pair<int, std::string> SplitAtTick(const std::string& text);

} // namespace warren
