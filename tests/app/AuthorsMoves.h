#pragma once

#include "PushedEvents.h"

#include "play/LevelGame.h"

#include <functional>

namespace warren {

inline SDL_Scancode ArrowFor(Direction direction) {
    switch (direction) {
    case Direction::North:
        return SDL_SCANCODE_UP;
    case Direction::East:
        return SDL_SCANCODE_RIGHT;
    case Direction::South:
        return SDL_SCANCODE_DOWN;
    default:
        return SDL_SCANCODE_LEFT;
    }
}

// How a test makes a move: it presses a direction for one tick, and the rabbit moves `ticksAhead` ticks later.
struct HandThatHops {
    int ticksAhead;
    std::function<void(Direction direction, bool isDown)> press;
};

// Makes moves with the arrow keys. A key is read at the end of a tick, and the rabbit moves in the next one.
inline HandThatHops HandAtKeys() {
    return {2, [](Direction direction, bool isDown) { PushKey(ArrowFor(direction), isDown); }};
}

// Repeats the moves of the level's author at the same ticks, until `isOver`. Returns false if that never happens.
inline bool PlayLikeItsAuthor(const LevelGame& game, const Replay& replay, const std::function<bool()>& runTick,
                              const std::function<bool()>& isOver, const HandThatHops& hand = HandAtKeys()) {
    const LevelEnvironment& environment = game.Environment();
    size_t next = 0;
    constexpr int MostTicks = 5000;
    for (int tick = 0; tick < MostTicks && !isOver(); ++tick) {
        if (next < replay.inputs.size() && environment.gameplayTick == replay.inputs[next].tick - hand.ticksAhead) {
            const Direction direction = replay.inputs[next++].direction;
            hand.press(direction, true);
            if (!runTick())
                return false;
            hand.press(direction, false);
        } else if (!runTick()) {
            return false;
        }
    }
    return isOver();
}

} // namespace warren
