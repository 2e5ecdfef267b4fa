#include "engine/PerGame.h"

#include <utility>

namespace warren {

namespace {

// Never destroyed: whatever else ends with the program may still ask.
GameStatics*& Current() {
    static GameStatics* current = new GameStatics;
    return current;
}

} // namespace

GameStatics::Turn::Turn(GameStatics& game) : _before(std::exchange(Current(), &game)) {}

GameStatics::Turn::~Turn() {
    Current() = _before;
}

// Whatever ends with them may still ask for them.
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
