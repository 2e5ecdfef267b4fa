#pragma once

#include <cstddef>
#include <memory>
#include <vector>

namespace warren {

// What every `PerGame` variable holds in one game. The program has one game, and never thinks of it; where several run
// in one process, as in tests of how people play with each other, each has its own, and whoever runs one says so:
//
//     GameStatics ada;
//     const GameStatics::Turn turn(ada); // until it goes
class GameStatics {
public:
    class Turn {
    public:
        explicit Turn(GameStatics& game);
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;
        ~Turn();

    private:
        GameStatics* _before;
    };

    // Whose turn it is begins anew, as if the program had just started.
    static void Reset();

private:
    template<class T> friend class PerGame;

    static size_t NextPlace();
    static std::shared_ptr<void>& At(size_t place);

    std::vector<std::shared_ptr<void>> _values;
};

// A variable that is there once for each game, say who is logged in. Used on the main thread.
//
//     User& User::Current() {
//         static PerGame<User> current;
//         return *current;
//     }
template<class T> class PerGame {
public:
    T& operator*() const {
        std::shared_ptr<void>& value = GameStatics::At(_place);
        if (!value)
            value = std::make_shared<T>();
        return *static_cast<T*>(value.get());
    }
    T* operator->() const { return &**this; }

private:
    size_t _place = GameStatics::NextPlace();
};

} // namespace warren
