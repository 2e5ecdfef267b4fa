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

// Presses the keys when the author of the level did, until something has come of it. False when nothing does.
inline bool PlayLikeItsAuthor(const LevelGame& game, const Replay& replay, const std::function<bool()>& runTick,
                              const std::function<bool()>& isOver) {
    const LevelEnvironment& environment = game.Environment();
    size_t next = 0;
    constexpr int MostTicks = 5000;
    for (int tick = 0; tick < MostTicks && !isOver(); ++tick) {
        // A key is read at the end of one tick, and the move made in the next.
        if (next < replay.inputs.size() && environment.gameplayTick == replay.inputs[next].tick - 2) {
            const SDL_Scancode key = ArrowFor(replay.inputs[next++].direction);
            PushKey(key, true);
            if (!runTick())
                return false;
            PushKey(key, false);
        } else if (!runTick()) {
            return false;
        }
    }
    return isOver();
}

} // namespace warren
