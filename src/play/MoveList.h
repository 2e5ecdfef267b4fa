#pragma once

#include <string>

namespace warren {

class LevelGame;

// Plays a list of moves such as "NE.S". N, E, S and W are tried in every tick until the rabbit takes the move. The next
// move follows when the rabbit has come to rest. A dot waits for half a second.
class MoveList {
public:
    static constexpr const char* Letters = "NESW.";
    static constexpr int TicksOfAWait = 15;

    explicit MoveList(std::string moves) : _moves(std::move(moves)) {}

    void BeforeTick(LevelGame& game);
    bool IsOver() const { return _next == _moves.size() && _wait == 0; }

private:
    std::string _moves;
    size_t _next = 0;
    int _wait = 0;
};

} // namespace warren
