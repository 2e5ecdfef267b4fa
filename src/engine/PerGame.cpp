#include "engine/PerGame.h"

#include <utility>

namespace warren {

namespace {

// Never freed, because static objects may still use it in their destructors.
GameStatics*& Current() {
    static GameStatics* current = new GameStatics;
    return current;
}

} // namespace

GameStatics::Turn::Turn(GameStatics& game) : _before(std::exchange(Current(), &game)) {}

GameStatics::Turn::~Turn() {
    Current() = _before;
}

// Moves the values out before it destroys them, because their destructors may use other `PerGame` variables.
void GameStatics::Reset() {
    const std::vector<std::shared_ptr<void>> ended = std::exchange(Current()->_values, {});
}

size_t GameStatics::NextPlace() {
    static size_t count = 0;
    return count++;
}

std::shared_ptr<void>& GameStatics::At(size_t place) {
    std::vector<std::shared_ptr<void>>& values = Current()->_values;
    if (values.size() <= place)
        values.resize(place + 1);
    return values[place];
}

} // namespace warren
