#pragma once

#include <string>

namespace warren {

class LevelGame;

// Moves as letters: N, E, S and W are offered on every tick until the rabbit takes them, and the next one only when it
// has come to rest; '.' waits half a second.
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
