/*
 * Parses a list of moves with their ticks, and hands each move to the game just before its tick.
 * The constructor checks the whole list, so a bad entry throws before any move is made.
 */
#include "play/TimedMoves.h"

#include "play/LevelGame.h"

#include <algorithm>
#include <charconv>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace warren {

TimedMoves::TimedMoves(const std::string& text) {
    std::istringstream list(text);
    for (std::string move; std::getline(list, move, ',');) {
        const auto [tick, letter] = SplitAtTick(move);
        // An empty text or a run such as "ES" is found as well, so the length is tested too.
        const size_t place = std::string_view("NESW").find(letter);
        if (letter.size() != 1 || place == std::string_view::npos)
            throw std::invalid_argument("\"" + letter + "\" is no direction");
        // N is at place 0 and becomes 1, W at place 3 becomes 4; Direction has to keep this order.
        _moves.emplace_back(tick, static_cast<Direction>(place + 1));
    }
}

void TimedMoves::BeforeTick(LevelGame& game) const {
    // The move "20:E" is made while the counter still reads 19.
    const int next = game.Environment().gameplayTick + 1;
    for (const auto& [tick, direction] : _moves) {
        if (tick == next)
            game.Move(direction);
    }
}

bool TimedMoves::AreOver(int tick) const {
    return std::ranges::all_of(_moves, [tick](const auto& move) { return move.first <= tick; });
}

std::pair<int, std::string> SplitAtTick(const std::string& text) {
    int tick = 0;
    const char* end = text.data() + text.size();
    const auto [colon, error] = std::from_chars(text.data(), end, tick);
    // The colon and at least one more character must be left, so "20:" throws.
    if (error != std::errc() || end - colon < 2 || *colon != ':')
        throw std::invalid_argument("\"" + text + "\" doesn't begin with a tick and a colon");
    return {tick, std::string(colon + 1, end)};
}

} // namespace warren
