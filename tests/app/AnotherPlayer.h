#pragma once

#include "engine/PerGame.h"

#include <AL/alc.h>
#include <SDL2/SDL.h>

#include <optional>

namespace warren {

// Somebody who plays beside the player of a test, at a program of his own with its own folder. `Test` is what he can
// do. They take turns: while the one plays, the other's game stands still.
template<class Test> class AnotherPlayer {
public:
    AnotherPlayer() {
        TakeTurn([this] { _player.emplace(); });
    }
    ~AnotherPlayer() {
        TakeTurn([this] { _player.reset(); });
    }

    template<class Act> void Play(const Act& act) {
        TakeTurn([&] { act(*_player); });
    }

private:
    struct Player final : Test {
        void TestBody() override {}
    };

    // Where pictures and sounds go.
    struct Devices {
        SDL_Window* window = nullptr;
        SDL_GLContext pictures = nullptr;
        ALCcontext* sounds = nullptr;

        static Devices Current() {
            return {SDL_GL_GetCurrentWindow(), SDL_GL_GetCurrentContext(), alcGetCurrentContext()};
        }
        void Use() const {
            SDL_GL_MakeCurrent(window, pictures);
            alcMakeContextCurrent(sounds);
        }
    };

    template<class Act> void TakeTurn(const Act& act) {
        const GameStatics::Turn turn(_statics);
        const Devices before = Devices::Current();
        _devices.Use();
        act();
        _devices = Devices::Current();
        before.Use();
    }

    GameStatics _statics;
    Devices _devices;
    std::optional<Player> _player;
};

} // namespace warren
