#pragma once

#include "engine/PerGame.h"

#include <AL/alc.h>
#include <SDL2/SDL.h>

#include <optional>

namespace warren {

// A second player in the same test, with a game and a data folder of their own. `Test` is the fixture for that game.
// Only one of the two games runs at a time.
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

    // The current outputs for graphics and sound. Each game has its own.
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
